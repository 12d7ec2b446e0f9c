#pragma once

#include "ActionModule.h"

/// Opens the system's mail window with a mail that is ready to be sent. The record is the system's: "to", "subject",
/// "body", "attachment".
class Mail : public ActionModule {
 public:
  bool canMail() const;
  /// Answers whether there is a mail window.
  bool run(const Record& mail) override;
  /// Adds a file to those that the mail carries.
  void insertAttachment(Record mail, const Record& attachment) const;
};

inline constexpr Handle<Mail> QVMail{"qvenginelibrary.QVMail"};

/// Asks the player first, and tells the centre of the prompts what came of it.
///
///     QVMailDialogue->run({{"mailAlert", Record{{"title", "..."}, {"message", "..."}, {"mailCancelButton", "Never"},
///                                               {"mail", Record{{"subject", "..."}}}}},
///                          {"errorAlert", Record{{"title", "..."}, {"message", "..."}}}});
///
/// All texts are translated. Without a mail window, the second alert shows, if there is one.
class MailDialogue : public ActionModule {
 public:
  /// Answers whether there is a mail window.
  bool run(const Record& dialogue) override;
};

inline constexpr Handle<MailDialogue> QVMailDialogue{"qvenginelibrary.QVMailDialogue"};
