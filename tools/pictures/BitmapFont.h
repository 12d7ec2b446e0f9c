#pragma once

#include <filesystem>

#include "Fonts.h"

/// Renders the game's font into a page of white characters, for texts that are put together from pictures. The recipe
/// tells the size and the characters; `folder` gets the page and its descriptor, a text file with the ending .fnt.
void makeBitmapFont(const std::filesystem::path& recipe, const std::filesystem::path& fontFile, const Fonts& fonts,
                    const std::filesystem::path& folder, const std::filesystem::path& contactSheet);
