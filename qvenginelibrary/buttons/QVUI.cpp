#include "QVUI.h"

#include "QVBitmapText.h"
#include "QVDevices.h"
#include "QVScreenDimensions.h"
#include "QVString.h"

namespace {

// How opaque the edges of embossed letters are.
constexpr double kStrong = 140.0 / 255, kDark = 128.0 / 255, kFaint = 20.0 / 255;

// The machines that have full-screen pictures of their own, and how those fit the screen.
constexpr struct {
  bool Platform::*isIt;
  const char* ending;
  double scale;
} kScreenPictures[] = {
    {&Platform::android, "_960x540.", 320.0 / 540},
    {&Platform::iPad, "_1024x768.", 480.0 / 1024},
};

constexpr double kLetteringSize = 20;  // where the bitmap font is missing

bool isLight(const Colour& colour) { return (colour.r + colour.g + colour.b) / 3 * 255 > 127; }

double anchorOf(Alignment align) { return align == Alignment::kLeft ? 0 : align == Alignment::kRight ? 1 : 0.5; }

std::vector<std::string> cutIntoLines(const std::string& text, std::size_t width) {
  std::vector<std::string> lines(1);
  for (const std::string& word : split(text, " ")) {
    if (word == "\n") {
      lines.emplace_back();
    } else if (lines.back().size() + word.size() > width) {
      lines.push_back(word + " ");
    } else {
      lines.back() += word + " ";
    }
  }
  return lines;
}

}  // namespace

Colour highlightFor(const Colour& letters) { return {1, isLight(letters) ? kFaint : kStrong}; }
Colour shadowFor(const Colour& letters) { return {0, isLight(letters) ? kDark : kFaint}; }

Ref<ButtonTwoImages> PlainConstructors::newButton(ButtonTwoImages::Params params) const {
  return make<ButtonTwoImages>(std::move(params));
}

Ref<TextObject> PlainConstructors::newLabel(const LabelParams& params) const {
  if (!params.bounds) return make<TextObject>(TextObject::Params());
  TextObject::Params letters{.text = params.text, .font = params.font, .fontSize = params.size};
  if (params.shadow) letters.shadowOffset = {{0, params.shadowOffSetY}};
  auto label = make<TextObject>(letters);
  label->setFillColor(params.textColor);
  label->setShadowTextColor(shadowFor(params.textColor));

  // Each text holds on to its own anchor, so that none moves when the letters change.
  label->anchorChildren = false;
  const double anchor = anchorOf(params.align);
  label->x = params.bounds->left + anchor * params.bounds->width;
  label->y = params.bounds->top;
  const auto hang = [anchor](Text& text) {
    text.anchorX = anchor;
    text.anchorY = 0;
  };
  hang(*label->main);
  for (const Ref<Text>& shadow : label->textShadows) hang(*shadow);
  return label;
}

Ref<Paragraph> PlainConstructors::newParagraph(const std::string& text, std::size_t width,
                                               const ParagraphParams& params) const {
  auto paragraph = make<Paragraph>();
  double y = 0;
  for (const std::string& line : cutIntoLines(text, width)) {
    paragraph->text += line;
    y += params.size * params.lineHeight;
    const auto shown =
        paragraph->insert(QVText->newText({.text = line, .y = y, .font = params.font, .fontSize = params.size}));
    shown->anchorX = anchorOf(params.align);
    shown->fill = params.textColor;
  }
  return paragraph;
}

Ref<Image> PlainConstructors::newImageAllRect(Group& group, const std::string& file, double width,
                                              double height) const {
  Ref<Image> image;
  const auto own = std::ranges::find_if(kScreenPictures, [](const auto& one) { return (*platform).*one.isIt; });
  if (own == std::end(kScreenPictures)) {
    image = Image::fromFile(file, width, height);
  } else {
    std::string name;
    for (const char letter : file) name += letter == '.' ? own->ending : std::string(1, letter);
    image = Image::fromFile(name);
    if (image) image->xScale = image->yScale = own->scale;
  }
  if (!image) return {};
  image->x = centerX;
  image->y = centerY;
  return group.insert(image);
}

void PlainConstructors::registerGlobalFont(const std::string& fontName, const std::string& globalName) const {
  app().modules.bind(globalName, fontName);
}

Ref<Text> PlainConstructors::createLettering(const LetteringParams& params) const {
  const Ref<BitmapFont> font = QVBitmapText->loadFont(params.fontName);
  return QVBitmapText->newText({.text = params.text,
                                .x = params.x,
                                .y = params.y,
                                .font = params.fontName,
                                .fontSize = font ? font->base + 1 : kLetteringSize,
                                .align = Alignment::kCentre});
}
