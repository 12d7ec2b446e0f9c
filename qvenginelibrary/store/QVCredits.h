#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "Handle.h"
#include "SavedRecord.h"

/// How much of each credit a new player has.
struct QVCreditsConfig {
  std::map<std::string, std::int64_t> initialCredits{};
};

/// What the player owns and can count, by name: coins, lives, the right to play without adverts. A credit that nobody
/// gave is 0. There are no bounds but those of the numbers; whoever takes credits looks first whether there are enough.
/// A change is saved at the end of its step of the program, with `notSave` at the next save; a suspension and the end
/// of the program save too.
class Credits : public Counted {
 public:
  Credits();

  std::int64_t getCredits(const std::string& name) const;
  void setCredits(const std::string& name, std::int64_t quantity, bool notSave = false);
  /// Answers the new quantity, as `removeCredits` does.
  std::int64_t addCredits(const std::string& name, std::int64_t quantity = 1, bool notSave = false);
  std::int64_t removeCredits(const std::string& name, std::int64_t quantity = 1, bool notSave = false);
  /// The credit starts anew with the next start of the program.
  void deleteCredits(const std::string& name, bool notSave = false);
  void saveCredits() { credits.save(); }
  /// Calls the function when all that was saved is safe: now, or as soon as it is.
  void whenSaved(std::function<void()> function) { credits.whenSaved(std::move(function)); }

 private:
  void init();
  std::int64_t change(const std::string& name, double difference, bool notSave);

  SavedRecord credits;
};

inline constexpr Handle<Credits> QVCredits{"qvenginelibrary.QVCredits"};
