#pragma once

#include <vorbis/vorbisfile.h>

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

/// Unpacks an Ogg Vorbis file with one or two voices into frames of two samples, left and right.
class OggReader {
 public:
  /// Nothing when there is no such file, or it holds no such sound.
  static std::unique_ptr<OggReader> open(const std::string& path);
  ~OggReader();
  OggReader(const OggReader&) = delete;

  int rate() const { return frameRate; }          ///< frames in a second
  std::int64_t length() const { return frames; }  ///< in frames
  std::int64_t position() { return silentPlace ? *silentPlace : ov_pcm_tell(&file); }
  void seek(std::int64_t frame);

  /// Appends up to so many frames, and answers how many there were: 0 at the end.
  std::size_t read(std::vector<std::int16_t>& samples, std::size_t most);
  /// From now on it reads silence of the same length, which costs next to nothing.
  void mute() { silentPlace = position(); }

 private:
  explicit OggReader(const std::string& path);

  OggVorbis_File file{};
  int voices = 0;
  int frameRate = 0;
  std::int64_t frames = 0;
  std::optional<std::int64_t> silentPlace;  ///< while nobody hears it
  bool isBroken = false;                    ///< the decoder has failed: asked once more, it would end the program
};
