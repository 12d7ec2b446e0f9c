#pragma once

#include "QVContentStack.h"

/// Makes the first question of the prompt. That is the vote with stars, unless the maker wants another from afar.
Ref<Content> newFeedbackContent(QVContentStack& host, const Value& params);
