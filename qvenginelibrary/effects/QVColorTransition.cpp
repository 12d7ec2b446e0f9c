#include "QVColorTransition.h"

#include "Application.h"
#include "DisplayObject.h"

namespace {

/// What the engine moves in the place of the object: its width says how far the colour has come, from 0 to 1.
class ColorScale final : public DisplayObject {
 public:
  ColorScale(Tinted& object, const ColorChannels& start, const ColorChannels& end)
      : target(&object), from(start), to(end) {}

  Ref<Tinted> object() const {
    const Ref<Tinted> there = target.lock();
    return there && !there->isDestroyed() ? there : nullptr;
  }

  double width() const override { return step; }
  void setWidth(double reached) override {
    step = reached;
    if (const Ref<Tinted> there = object()) {
      const Colour& fill = there->fill;
      there->fill = {mix(&ColorChannels::r, fill.r), mix(&ColorChannels::g, fill.g), mix(&ColorChannels::b, fill.b),
                     mix(&ColorChannels::a, fill.a)};
    }
  }

  void setHeight(double) override {}
  const char* kindName() const override { return "colour scale"; }
  Bounds localBounds() const override { return {}; }
  void draw(Canvas&, const Transform&, double) override {}

 private:
  double mix(std::optional<double> ColorChannels::*channel, double current) const {
    if (!(from.*channel)) return current;
    const double start = *(from.*channel);
    return start + step * ((to.*channel).value_or(start) - start);
  }

  const Weak<Tinted> target;
  const ColorChannels from, to;
  double step = 0;
};

}  // namespace

ColorChannels::ColorChannels(const Colour& colour) : ColorChannels(colour.r, colour.g, colour.b, colour.a) {}

Ref<Transition> colorTransition(Tinted& object, const ColorTransitionParams& params) {
  const auto scale = make<ColorScale>(object, params.colorFrom, params.colorTo);
  const auto complete = [scale, onComplete = params.onComplete] {
    if (const Ref<Tinted> there = scale->object()) onComplete(*there);
  };
  return app().transitions.to(*scale, {.width = 1,
                                       .time = params.time,
                                       .delay = params.delay,
                                       .transition = params.transition,
                                       .onComplete = complete});
}
