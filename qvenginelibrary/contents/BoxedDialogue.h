#pragma once

#include "DialogueContent.h"

/// A dialogue in a box of any size, with a title and the maker's mark.
class BoxedDialogue : public DialogueContent {
 protected:
  BoxedDialogue(QVContentStack& host, ContentStylesheet look);

  /// Nothing where the style sheet lacks it.
  Ref<Image> insertImage(const std::string& name, const std::string& position);
  void insertTitle(const std::string& text);
};

/// How such a dialogue looks. Its pictures lie in the folder of that name; what differs from one to the other is added.
ContentStylesheet boxedStylesheet(const std::string& module);
/// A picture, and a pair of them, from the sheet of the dialogue.
ImageParams boxedImage(const std::string& module, const std::string& frame);
ButtonStyle boxedButton(const std::string& module, const std::string& frames);

/// The font of these dialogues, for texts that are put together from pictures. Others are in the usual one.
inline constexpr char kBoxedFont[] = "ZUzurazovadiv";
