#pragma once

#include <string>

#include "Measurement.h"

/// Writes a sound as Ogg Vorbis. The same sound gives the same bytes. Quality runs from -0.1 to 1.
void writeOggFile(const std::string& path, const Channels& channels, int sampleRate, double quality);
