#include "HeardSound.h"

#include <gtest/gtest.h>

#include <cstring>

#include "Application.h"
#include "Audio.h"
#include "Files.h"

std::vector<std::int16_t> takeHeardSamples() {
  constexpr std::size_t kHeader = 44;
  const std::string folder = app().settings.documentsFolder;
  app().audio.record(folder + "/next.wav");  // ends the last one
  const std::string file = app().files.read("heard.wav", Directory::kDocuments).value_or(std::string(kHeader, '\0'));
  app().audio.record(folder + "/heard.wav");

  std::uint32_t dataBytes = 0;
  std::memcpy(&dataBytes, &file[kHeader - 4], 4);
  EXPECT_EQ(file.size(), kHeader + dataBytes);
  std::vector<std::int16_t> samples(dataBytes / sizeof(std::int16_t));
  if (!samples.empty()) std::memcpy(samples.data(), &file[kHeader], dataBytes);
  return samples;
}

Recording takeHeard() {
  const std::vector<std::int16_t> samples = takeHeardSamples();
  Recording heard{44100, Channels(2)};
  for (std::size_t i = 0; i < samples.size(); ++i) heard.channels[i % 2].push_back(samples[i] / 32768.0);
  return heard;
}
