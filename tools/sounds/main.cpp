// Makes the game's sounds from written scores, and measures them.
//   soundmaker make FOLDER SCORE...   plays the scores, read as if they were one, into Ogg Vorbis files
//   soundmaker table FILE...          prints what was made, a sound a line
#include <cstdio>
#include <filesystem>
#include <iostream>

#include "Mixdown.h"
#include "OggFile.h"
#include "Synthesis.h"

namespace {

constexpr double kSilence = -48;  // decibels

void makeSounds(const std::string& folder, const std::vector<std::string>& scores) {
  std::filesystem::create_directories(folder);
  for (auto& sound : readScores(scores)) {
    writeOggFile(folder + "/" + sound.name + ".ogg", mixDown(sound), kSampleRate, sound.quality);
  }
}

/// The end of an effect is its last level; that of a loop, which never falls silent, is the click with which it starts
/// again.
void printTable(const std::vector<std::string>& files) {
  std::printf("%-46s %9s %7s %8s %8s %7s %7s %7s\n", "", "length ms", "peak dB", "loudness", "on phone", "start ms",
              "end dB", "KB");
  for (auto& path : files) {
    const Recording sound = readRecording(path);
    const double end = endOf(sound), loudness = loudnessOf(sound);
    std::printf("%-46s %9.0f %7.1f %8.1f %8.1f %8.1f %7.0f %7.0f\n", std::filesystem::path(path).stem().c_str(),
                sound.milliseconds(), inDecibels(peakOf(sound)), loudness, loudness - lossOnAPhone(sound),
                startOf(sound), end < kSilence ? end : seamOf(sound),
                static_cast<double>(std::filesystem::file_size(path)) / 1000);
  }
}

}  // namespace

int main(int count, char** words) try {
  const std::vector<std::string> arguments(words + 1, words + count);
  if (arguments.size() >= 3 && arguments[0] == "make") {
    makeSounds(arguments[1], {arguments.begin() + 2, arguments.end()});
  } else if (arguments.size() >= 2 && arguments[0] == "table") {
    printTable({arguments.begin() + 1, arguments.end()});
  } else {
    throw std::runtime_error("usage: soundmaker make FOLDER SCORE... | table FILE...");
  }
} catch (const std::exception& error) {
  std::cerr << error.what() << '\n';
  return 1;
}
