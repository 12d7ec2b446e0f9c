#include "QVBitmapText.h"

#include "BitmapText.h"
#include "QVText.h"

Ref<BitmapFont> BitmapTexts::loadFont(const std::string& name, const std::string& path) {
  Ref<BitmapFont>& font = fonts[name];
  if (font) return font;
  try {
    font = BitmapFont::load(name + ".fnt", path);
  } catch (const std::exception&) {  // the usual text serves in its place
  }
  return font;
}

Ref<Text> BitmapTexts::newText(const Text::Params& params) {
  if (params.font.empty()) return make<Text>(params);
  const auto known = fonts.find(params.font);
  const Ref<BitmapFont> font = known == fonts.end() ? loadFont(params.font) : known->second;
  return font ? Ref<Text>(make<BitmapText>(font, params)) : make<Text>(params);
}

void BitmapTexts::overwriteDisplayNewText() {
  QVText->newText.replace([](const Text::Params& params) { return QVBitmapText->newText(params); });
}
