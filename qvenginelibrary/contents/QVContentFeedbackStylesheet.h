#pragma once

#include "ContentStylesheet.h"
#include "Handle.h"

/// The look of the questions how the player likes the game, which others borrow from. It is shared: a change reaches
/// every dialogue that is made afterwards.
inline constexpr Handle<ContentStylesheet> QVContentFeedbackStylesheet{
    "qvenginelibrary.QVContents.QVContentFeedback.QVContentFeedbackStylesheet"};

/// As it is at first.
ContentStylesheet feedbackStylesheet();
