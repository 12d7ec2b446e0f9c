#include "ContentStylesheet.h"

void complete(ContentStylesheet& sheet, const ContentStylesheet& other) {
  complete(static_cast<StyleSheet&>(sheet), other);
  const auto add = [&](auto... section) {
    ((sheet.*section).insert((other.*section).begin(), (other.*section).end()), ...);
  };
  add(&ContentStylesheet::images, &ContentStylesheet::positions, &ContentStylesheet::scales,
      &ContentStylesheet::offsets);
  if (sheet.boxDimensions.width == 0) sheet.boxDimensions = other.boxDimensions;
  if (sheet.buttonSound == &kContentButtonSound) sheet.buttonSound = other.buttonSound;
}

ContentStylesheet completed(std::optional<ContentStylesheet> sheet, const ContentStylesheet& usual) {
  if (!sheet) return usual;
  complete(*sheet, usual);
  return *sheet;
}

std::optional<ContentStylesheet> namedStylesheet(const Value& named) {
  const auto module = named.as<std::string>();
  if (!module) return named.as<ContentStylesheet>();
  if (!app().modules.require(*module).peek<ContentStylesheet>()) return std::nullopt;
  return localizeStylesheet<ContentStylesheet>(*module);
}
