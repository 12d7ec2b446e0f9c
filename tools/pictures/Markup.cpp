/*
 * Turns a markup file into a tree of Elements with GLib's parser, whose callbacks share a Reader.
 * The stack in it leads from the document to the innermost open element, where new children and
 * texts are added. escaped() serves the opposite direction, making text fit for markup.
 */
#include "Markup.h"

#include <glib.h>

#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

struct Reader {
  Element document;
  // The nameless document lies at the bottom, so the root element has a parent like the others.
  std::vector<Element*> open{&document};
};

void startElement(GMarkupParseContext*, const char* name, const char** names, const char** values, void* data,
                  GError**) {
  auto& open = static_cast<Reader*>(data)->open;
  Element& element = open.back()->children.emplace_back();
  element.name = name;
  for (; *names; ++names, ++values) element.attributes.emplace_back(*names, *values);
  // The pointer stays valid although vectors move their contents when they grow: a sibling is
  // added only after this element has been closed and popped.
  open.push_back(&element);
}

void endElement(GMarkupParseContext*, const char*, void* data, GError**) {
  static_cast<Reader*>(data)->open.pop_back();
}

void readText(GMarkupParseContext*, const char* text, gsize length, void* data, GError**) {
  const std::string_view content(text, length);
  // Indentation between elements is dropped, but other text keeps its spaces.
  if (content.find_first_not_of(" \t\r\n") == content.npos) return;
  static_cast<Reader*>(data)->open.back()->children.emplace_back().text = content;
}

}  // namespace

const std::string* Element::find(std::string_view attribute) const {
  for (const auto& [key, value] : attributes) {
    if (key == attribute) return &value;
  }
  return nullptr;
}

Element readMarkup(const std::filesystem::path& file) {
  std::ifstream stream(file);
  if (!stream) throw std::runtime_error("there is no drawing " + file.string());
  std::ostringstream content;
  content << stream.rdbuf();
  const std::string markup = content.str();

  const GMarkupParser parser{startElement, endElement, readText, nullptr, nullptr};
  Reader reader;
  GMarkupParseContext* context = g_markup_parse_context_new(&parser, GMarkupParseFlags{}, &reader, nullptr);
  GError* error = nullptr;
  // Ending the parse finds elements left open. It must not run after a failure, when `error` is
  // already set.
  if (g_markup_parse_context_parse(context, markup.data(), static_cast<gssize>(markup.size()), &error)) {
    g_markup_parse_context_end_parse(context, &error);
  }
  g_markup_parse_context_free(context);
  if (error) {
    const std::string message = file.string() + ": " + error->message;
    g_error_free(error);
    throw std::runtime_error(message);
  }
  return std::move(reader.document.children.front());
}

// Apostrophes stay as they are, so an attribute with such a value has to stand in double quotes.
std::string escaped(std::string_view text) {
  std::string result;
  for (const char character : text) {
    switch (character) {
      case '&':
        result += "&amp;";
        break;
      case '<':
        result += "&lt;";
        break;
      case '"':
        result += "&quot;";
        break;
      default:
        result += character;
    }
  }
  return result;
}
