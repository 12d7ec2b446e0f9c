#include "QVURLSchemeHandler.h"

#include <cctype>
#include <cstdio>

#include "Http.h"
#include "Json.h"

namespace {

constexpr char kAuthority[] = "zivavirivud";
constexpr char kPath[] = "/data";

/// All but letters, digits and "_" as "%xx", as our other apps expect it.
std::string escape(const std::string& text) {
  std::string escaped;
  for (const char character : text) {
    const auto byte = static_cast<unsigned char>(character);
    if (byte < 0x80 && (std::isalnum(byte) || byte == '_')) {
      escaped += character;
    } else {
      char code[4];
      std::snprintf(code, sizeof code, "%%%02x", byte);
      escaped += code;
    }
  }
  return escaped;
}

}  // namespace

std::optional<std::string> parametersOf(const std::string& url) {
  const std::string address = url.substr(0, url.find_first_of("?#"));
  const std::size_t authority = address.find("://");
  const std::size_t path = authority == std::string::npos ? 0 : address.find('/', authority + 3);
  const std::size_t mark = path == std::string::npos ? path : address.find(';', path);
  return mark == std::string::npos ? std::nullopt : std::optional(unescapeUrl(address.substr(mark + 1)));
}

void URLSchemeHandler::init() {
  app().events.removeListener(systemListener);
  systemListener = app().events.addListener("system", *this, [this](const SystemEvent& event) {
    if (event.type == "open" && !event.url.empty()) readAddress(event.url);
  });
}

std::string URLSchemeHandler::buildURL(const std::string& scheme, const Record& parameters) const {
  const std::string address = scheme + "://" + kAuthority + kPath;
  try {
    return address + ";" + escape(encodeJson(parameters));
  } catch (const Error&) {
    return address;  // the app opens all the same
  }
}

void URLSchemeHandler::readAddress(const std::string& url) {
  const std::optional<Record> carried = decodeJson(parametersOf(url).value_or("")).value_or(Value()).as<Record>();
  params = carried.value_or(Record());
  QVNotification->notify(kApplicationOpenedFromURL, carried);
}
