/*
 * Puts together one SVG document from drawings that contain each other as parts. document() writes
 * the shared definitions and then the part; write, writeOnce, writePart and writeChildren call
 * each other down the tree, each with the scope that gives names their values. A part's drawing
 * sees only its own parameters and the palette, while the content of its slot still belongs to the
 * place where the part is used. Loaded drawings are kept for the next use, and `files` collects
 * each file that was read. Misspelt parameters and references throw instead of vanishing from the
 * picture.
 */
#include "Drawings.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <sstream>
#include <stdexcept>

namespace {

// A part's own attributes; all others are parameters of its drawing.
constexpr std::string_view kPartAttributes[] = {"name", "x", "y", "w", "h", "turn", "stretch", "opacity"};
// Marks the place of a slot until writePart fills it. XML 1.0 doesn't allow this character, so it
// can't be mistaken for text of a drawing.
constexpr char kSlot = '\x01';

bool isPartAttribute(std::string_view name) {
  return std::find(std::begin(kPartAttributes), std::end(kPartAttributes), name) != std::end(kPartAttributes);
}

// Goes on behind the inserted text, so `to` may contain `from` without being replaced again.
// writePart needs this when the content of a slot holds a slot of the drawing around it.
void replaceAll(std::string& text, const std::string& from, const std::string& to) {
  for (std::size_t at = text.find(from); at != text.npos; at = text.find(from, at + to.size())) {
    text.replace(at, from.size(), to);
  }
}

/// Calls `visit` with each name that stands between the two marks.
template <class Visit>
void forEachBetween(const std::string& text, std::string_view start, char end, Visit visit) {
  for (std::size_t at = text.find(start); at != text.npos; at = text.find(start, at)) {
    at += start.size();
    visit(text.substr(at, text.find(end, at) - at));
  }
}

/// Gives what a part defines (gradients, clips) a name of its own, so that it can be used twice in a picture.
void renameDefinitions(std::string& svg, int number) {
  std::set<std::string> own;
  forEachBetween(svg, " id=\"", '"', [&](const std::string& id) {
    // Parts inside this one are written first and have their mark already, so a second one is not
    // added.
    if (id.find('~') == id.npos) own.insert(id);
  });
  const std::string suffix = "~" + std::to_string(number);
  for (const std::string& id : own) {
    // In part 3 "glow" becomes "glow~3", at its definition and in both forms of reference. The
    // signs around the name keep "glow2" untouched, and references to the shared definitions stay
    // as they are because those ids are not defined in here.
    replaceAll(svg, " id=\"" + id + '"', " id=\"" + id + suffix + '"');
    replaceAll(svg, "(#" + id + ')', "(#" + id + suffix + ')');
    replaceAll(svg, "\"#" + id + '"', "\"#" + id + suffix + '"');
  }
}

/// The renderer leaves out what it doesn't find, so a misspelt gradient has to be noticed here.
void checkReferences(const std::string& svg) {
  std::set<std::string> ids;
  forEachBetween(svg, " id=\"", '"', [&](const std::string& id) { ids.insert(id); });
  const auto check = [&](const std::string& id) {
    if (!ids.contains(id)) throw std::runtime_error("nothing is called #" + id);
  };
  forEachBetween(svg, "(#", ')', check);
  forEachBetween(svg, "href=\"#", '"', check);
}

struct Size {
  double width = 0, height = 0;
};

/// The size of a drawing that has one of its own.
Size boxOf(const Element& source) {
  Size box;
  // Without a box both sides stay 0, and callers take the width 0 as a sign that there is none.
  if (const std::string* text = source.find("box")) std::istringstream(*text) >> box.width >> box.height;
  return box;
}

/// What the names in a drawing stand for: what the part gives, and the drawing's defaults for the rest.
Scope parametersOf(const Element& part, const Scope& scope, const Element& source, const std::string& drawing) {
  // Starts without the names around the part, so a drawing can't come to depend on where it is
  // used.
  Scope inner{{}, scope.palette};
  for (const auto& [parameter, value] : part.attributes) {
    if (isPartAttribute(parameter) || parameter == "when" || parameter == "repeat") continue;
    // The attributes of the outer element are the list of parameters, so a parameter without an
    // entry there is a mistake.
    if (!source.find(parameter)) throw std::runtime_error(drawing + " has no parameter '" + parameter + "'");
    inner.values[parameter] = fillIn(value, scope);
  }
  // Inside a drawing with a box, w and h are those of the box, whatever size the part asks for;
  // writePart scales the result instead.
  if (const Size box = boxOf(source); box.width > 0) {
    inner.values["w"] = toText(box.width);
    inner.values["h"] = toText(box.height);
  }
  for (const auto& [parameter, preset] : source.attributes) {
    // Defaults look up names around the part, not among the drawing's own parameters.
    if (parameter != "box" && !inner.values.contains(parameter)) inner.values[parameter] = fillIn(preset, scope);
  }
  return inner;
}

struct Place {
  double x = 0, y = 0, width = 0, height = 0;
};

/// What moves a part: a turn around its middle, a stretch from the middle of its foot.
std::string transformOf(const Element& part, const Scope& scope, const Place& place) {
  // SVG applies the last step of the list first: the part is stretched, then turned, then moved to
  // its place.
  const double middleX = place.width / 2, middleY = place.height / 2;
  std::string transform = "translate(" + toText(place.x) + " " + toText(place.y) + ")";
  if (const std::string* turn = part.find("turn")) {
    transform += " rotate(" + fillIn(*turn, scope) + " " + toText(middleX) + " " + toText(middleY) + ")";
  }
  if (const std::string* stretch = part.find("stretch")) {
    // The foot is moved to the origin, scaled there and moved back. In a place of 40 by 60 the
    // point 20 60 therefore stays where it is, and the part grows upwards and to both sides.
    const std::string foot = toText(middleX) + " " + toText(place.height);
    transform += " translate(" + foot + ") scale(" + fillIn(*stretch, scope) + ") translate(" + toText(-middleX) + " " +
                 toText(-place.height) + ")";
  }
  return transform;
}

}  // namespace

Drawings::Drawings(std::filesystem::path from, Fonts& known) : folder(std::move(from)), fonts(known) { readPalette(); }

// A line "hue dark light" names the tones for the lines after it, so "red #400 #f88" gives
// red.dark and red.light. Another "hue" line starts a new set of tones. Colours before the first
// one are an error, as there are no tones to match them.
void Drawings::readPalette() {
  const std::filesystem::path file = folder / "palette.txt";
  std::ifstream lines(file);
  if (!lines) throw std::runtime_error("there is no palette " + file.string());
  files.insert(file);
  std::vector<std::string> tones;
  for (std::string line; std::getline(lines, line);) {
    std::istringstream words(line);
    std::string hue;
    if (!(words >> hue) || hue == "//") continue;
    std::vector<std::string> colours(std::istream_iterator<std::string>(words), {});
    if (hue == "hue") {
      tones = std::move(colours);
      continue;
    }
    if (colours.size() != tones.size()) {
      throw std::runtime_error("palette: " + hue + " lacks a tone or has one too many");
    }
    for (std::size_t i = 0; i < tones.size(); ++i) palette[hue + "." + tones[i]] = colours[i];
  }
}

// writePart holds on to the answer while parts inside load further drawings, so `loaded` has to be
// a container whose elements stay in place when others are added.
const Element& Drawings::load(const std::string& drawing) {
  if (const auto known = loaded.find(drawing); known != loaded.end()) return known->second;
  const std::filesystem::path file = folder / (drawing + ".svg");
  Element root = readMarkup(file);
  if (root.name != "drawing") throw std::runtime_error(file.string() + ": the outer element is not <drawing>");
  files.insert(file);
  return loaded.emplace(drawing, std::move(root)).first->second;
}

std::string Drawings::document(const Element& part, double width, double height, const Scope::Names& names) {
  // Counting starts over, so that the names of definitions don't depend on the documents written
  // before.
  partCount = 0;
  const std::string size = toText(width) + "\" height=\"" + toText(height);
  std::string svg = "<svg xmlns=\"http://www.w3.org/2000/svg\" xmlns:xlink=\"http://www.w3.org/1999/xlink\" width=\"" +
                    size + "\" viewBox=\"0 0 " + toText(width) + " " + toText(height) + "\" font-family=\"" +
                    fonts.family() + "\">";
  // These don't pass through writePart, so they keep their plain names and every part can refer to
  // them.
  svg += writeChildren(load("definitions"), {{}, &palette});
  svg += write(part, {names, &palette}) + "</svg>";
  // Only the finished document holds the shared definitions as well as all parts.
  checkReferences(svg);
  return svg;
}

/// <let size="{step*2}"/> gives names to the elements after it.
std::string Drawings::writeChildren(const Element& element, const Scope& scope) {
  std::string svg;
  Scope extended;
  const Scope* known = &scope;
  for (const Element& child : element.children) {
    if (child.name != "let") {
      svg += write(child, *known);
      continue;
    }
    // The scope is copied at the first <let> only. Copying again at the second would lose the
    // names of the first. The copy ends with this element, so its names don't reach the elements
    // outside.
    if (known == &scope) extended = scope;
    known = &extended;
    for (const auto& [name, value] : child.attributes) extended.values[name] = fillIn(value, extended);
  }
  return svg;
}

std::string Drawings::write(const Element& element, const Scope& scope) {
  // An element without a name is plain text.
  if (element.name.empty()) {
    const std::string text = fillIn(element.text, scope);
    fonts.requireCharacters(text);
    return escaped(text);
  }
  const std::string* repeat = element.find("repeat");
  return repeat ? writeRepeated(element, scope, *repeat) : writeOnce(element, scope);
}

/// repeat="name: a b c" or repeat="name: 1..9"
std::string Drawings::writeRepeated(const Element& element, const Scope& scope, const std::string& repeat) {
  const std::size_t colon = repeat.find(':');
  if (colon == repeat.npos) throw std::runtime_error("repeat=\"" + repeat + "\" lacks a name and a colon");
  // Filled in before it is split, so the end of a range can be a parameter, as in "1..{count}".
  const std::string list = fillIn(std::string_view(repeat).substr(colon + 1), scope);
  std::vector<std::string> values;
  if (const std::size_t dots = list.find(".."); dots != list.npos) {
    const int last = std::stoi(list.substr(dots + 2));
    // Reading the first number stops at the dots: "1..3" gives 1, 2 and 3. A range whose end is
    // below its start writes nothing.
    for (int i = std::stoi(list); i <= last; ++i) values.push_back(std::to_string(i));
  } else {
    std::istringstream words(list);
    values.assign(std::istream_iterator<std::string>(words), {});
  }
  Scope inner = scope;
  std::string svg;
  for (const std::string& value : values) {
    inner.values[repeat.substr(0, colon)] = value;
    // The condition in "when" is tested for each value anew, so it can leave out single ones.
    svg += writeOnce(element, inner);
  }
  return svg;
}

std::string Drawings::writeOnce(const Element& element, const Scope& scope) {
  // Comes before everything else, so a part that is left out isn't even loaded. A drawing can
  // therefore contain itself, as long as a "when" puts an end to it.
  if (const std::string* condition = element.find("when"); condition && !isTrue(evaluate(*condition, scope))) return {};
  if (element.name == "slot") return {kSlot};
  if (element.name == "part") return writePart(element, scope);
  checkFonts(element, scope);

  std::string svg = "<" + element.name;
  for (const auto& [name, value] : element.attributes) {
    if (name != "when" && name != "repeat") svg += " " + name + "=\"" + escaped(fillIn(value, scope)) + '"';
  }
  return svg + ">" + writeChildren(element, scope) + "</" + element.name + ">";
}

/// The renderer takes another font for one that it doesn't find, without a word.
void Drawings::checkFonts(const Element& element, const Scope& scope) {
  if (element.name == "style" || element.find("style") || element.find("font")) {
    throw std::runtime_error("<" + element.name + ">: write plain attributes instead of styles");
  }
  if (const std::string* family = element.find("font-family")) fonts.requireFamily(fillIn(*family, scope));
}

std::string Drawings::writePart(const Element& part, const Scope& scope) {
  const std::string* name = part.find("name");
  if (!name) throw std::runtime_error("a <part> lacks its name");
  const std::string drawing = fillIn(*name, scope);
  const Element& source = load(drawing);
  Scope inner = parametersOf(part, scope, source, drawing);

  // Attributes of the part are read with the names around it; the preset has been filled in
  // already.
  const auto number = [&](const char* attribute, const std::string& preset) {
    const std::string* value = part.find(attribute);
    return toNumber(value ? fillIn(*value, scope) : preset);
  };
  const auto presetSize = [&](const char* side) {
    const auto size = inner.values.find(side);
    return size == inner.values.end() ? "0" : size->second;
  };
  const Place place{number("x", "0"), number("y", "0"), number("w", presetSize("w")), number("h", presetSize("h"))};
  std::string transform = transformOf(part, scope, place);
  if (const Size box = boxOf(source); box.width > 0) {
    // The smaller ratio keeps the proportions, and the drawing is centred in what remains. A box
    // of 40 by 20 in a place of 100 by 100 is scaled by 2.5 to 100 by 50 and moved down by 25.
    const double scale = std::min(place.width / box.width, place.height / box.height);
    transform += " translate(" + toText((place.width - box.width * scale) / 2) + " " +
                 toText((place.height - box.height * scale) / 2) + ") scale(" + toText(scale) + ")";
  } else {
    // A drawing without a box isn't scaled but learns its real size and lays itself out by it.
    inner.values["w"] = toText(place.width);
    inner.values["h"] = toText(place.height);
  }

  std::string svg;
  try {
    svg = writeChildren(source, inner);
  } catch (const std::runtime_error& error) {
    // Each level puts its name in front, so the message shows the way down to the mistake.
    throw std::runtime_error(drawing + ": " + error.what());
  }
  // Renaming has to come before the slot is filled. The content of the slot belongs to the drawing
  // around the part, and its definitions get their names together with that one.
  renameDefinitions(svg, ++partCount);
  replaceAll(svg, {kSlot}, writeChildren(part, scope));

  std::string group = "<g transform=\"" + transform + '"';
  // On the group, opacity fades the part as a whole, so overlapping shapes don't show through each
  // other.
  if (const std::string* opacity = part.find("opacity")) group += " opacity=\"" + fillIn(*opacity, scope) + '"';
  return group + ">" + svg + "</g>";
}
