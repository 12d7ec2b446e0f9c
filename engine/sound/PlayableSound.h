#pragma once

#include <AL/al.h>

#include <cstdint>
#include <future>
#include <memory>
#include <optional>
#include <vector>

#include "Audio.h"
#include "OggReader.h"
#include "SoundDevice.h"

/// What the channels know of a sound. It is handed to a source of the device in pieces that follow each other without
/// a gap, always enough of them for the next moments.
class PlayableSound : public Sound {
 public:
  /// Whether it can start to play now, on that device.
  virtual bool isReadyFor(const std::shared_ptr<SoundDevice>& output) = 0;
  /// Gives the source more to play. `plays` is how often the sound is still to be heard, this time included, and counts
  /// down as its ends are handed over; below 0 means without end.
  virtual void feed(ALuint source, int& plays) = 0;
  /// Its next play goes on from here, while the source may still fall silent.
  virtual void markPlace(ALuint) {}
  /// Takes back what the source has not played.
  virtual void takeBack(ALuint source) = 0;
  /// The next play starts at the beginning.
  virtual void rewind() {}
  /// Lets go of its memory; it is never ready again.
  virtual void dispose() = 0;

 protected:
  explicit PlayableSound(const OggReader& reader);
  void fill(ALuint buffer, const std::vector<std::int16_t>& samples) const;

  const double milliseconds;
  const int rate;
  std::weak_ptr<SoundDevice> device;  ///< which holds the buffers, and ends them with itself
};

/// A sound that is unpacked whole.
class WholeSound final : public PlayableSound {
 public:
  explicit WholeSound(std::unique_ptr<OggReader> reader);
  ~WholeSound() override { dispose(); }

  /// The samples. Whoever first asks for them unpacks them, on his own thread.
  using Samples = std::shared_future<std::vector<std::int16_t>>;
  const Samples& samples() const { return unpacked; }

  bool isStream() const override { return false; }
  bool isReadyFor(const std::shared_ptr<SoundDevice>& output) override;
  void feed(ALuint source, int& plays) override;
  void takeBack(ALuint source) override;
  void dispose() override;

 private:
  Samples unpacked;
  ALuint buffer = 0;
};

/// A sound that is unpacked while it plays. It plays on one channel at a time, and goes on where it was stopped.
class StreamedSound final : public PlayableSound {
 public:
  explicit StreamedSound(std::unique_ptr<OggReader> opened);
  ~StreamedSound() override { dispose(); }

  bool isStream() const override { return true; }
  bool isReadyFor(const std::shared_ptr<SoundDevice>& output) override;
  void feed(ALuint source, int& plays) override;
  void markPlace(ALuint source) override;
  void takeBack(ALuint source) override;
  void rewind() override { start = 0; }
  void dispose() override;

 private:
  bool unpackPiece(int& plays);

  std::unique_ptr<OggReader> reader;
  std::vector<ALuint> buffers;
  std::vector<ALuint> free;
  std::vector<std::int16_t> piece;
  std::int64_t framesAhead = 0;           ///< handed to the source and not yet taken back
  std::optional<std::int64_t> start = 0;  ///< where the next play begins
};
