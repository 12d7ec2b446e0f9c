#pragma once

#include <string>

#include "AdConstants.h"

class QVContentWebview;

struct QVMoreGamesConfig {
  std::string url{};
  std::string appStoreHost{}, playStoreHost{};  ///< of the stores' web pages, whose links open the stores themselves
};

/// Shows the maker's other games: the page of an advertising network, or else the maker's own.
class MoreGames : public Counted {
 public:
  MoreGames();

  /// Another page than the configured one may be given.
  virtual void open(const std::string& url = {});

 private:
  void openPage(const std::string& url);
  /// Answers whether the page may load the address. Those of stores open there.
  bool follow(QVContentWebview& opened, const std::string& url) const;

  const QVMoreGamesConfig config;
  Weak<QVContentWebview> page;
};

inline constexpr Handle<MoreGames> QVMoreGames{"qvenginelibrary.QVMoreGames"};
