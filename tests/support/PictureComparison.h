#pragma once

#include <string>
#include <vector>

#include "Colour.h"
#include "Geometry.h"

/// Draws the stage and compares it with a picture of the folder `expected` beside the test's data. Graphics drivers may
/// differ a little: an edge by a shade, and hardly a pixel by more. On failure it says where the new picture lies; once
/// somebody has looked at it, it can take the place of the old one.
void expectScreen(const std::string& expectedFile);
/// The same with a picture that has been taken already. It is removed unless it differs.
void expectPicture(const std::string& path, const std::string& expectedFile);
/// Where a picture can lie until then. Other runs of the tests have places of their own.
std::string newPicture(const std::string& name);

/// The colour of the screen at a place in content units, as the player sees it.
Colour colourAt(double x, double y);
/// Of many places at once; the screen is drawn only once.
std::vector<Colour> coloursAt(const std::vector<Point>& places);
