#pragma once

#include <optional>
#include <string>

#include "QVNotification.h"

/// What an address carried that opened this app; left out when it carried nothing that can be read. Nobody has checked
/// where it comes from: ask `QVDataAuth`.
inline constexpr Notification<std::optional<Record>> kApplicationOpenedFromURL{"kApplicationOpenedFromURL"};

/// The text that such an address carries, after the first ";" of its path; nothing where there is none.
std::optional<std::string> parametersOf(const std::string& url);

/// The addresses by which apps of the maker open each other and hand over a record.
class URLSchemeHandler : public Counted {
 public:
  URLSchemeHandler() { init(); }

  /// Listens to the system from now on.
  void init();
  /// An address that opens the app of the scheme.
  std::string buildURL(const std::string& scheme, const Record& parameters = {}) const;

  /// What the last address carried that opened this app.
  Record params;

 private:
  void readAddress(const std::string& url);
  ListenerId systemListener = ListenerId::kNone;
};

inline constexpr Handle<URLSchemeHandler> QVURLSchemeHandler{"qvenginelibrary.QVURLSchemeHandler"};
