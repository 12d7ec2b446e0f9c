#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Callback.h"
#include "Files.h"
#include "Ref.h"

/// A sound that was loaded whole, or opened to be played from its file bit by bit. Such a stream plays on one channel
/// at a time, and goes on where it was stopped unless it is rewound.
class Sound : public Counted {
 public:
  virtual bool isStream() const = 0;
};

struct PlayParams {
  int channel = 0;                   ///< 0 takes a free one
  int loops = 0;                     ///< repeats after the first time; -1 without end
  std::optional<double> duration{};  ///< milliseconds after which it stops
  Callback<bool> onComplete{};       ///< in a later frame: whether it played to its end, or was stopped
};

/// Plays Ogg Vorbis sounds on channels that are numbered from 1. Whatever cannot be played answers 0 and is no error.
class Audio {
 public:
  /// In a fake world, and on a machine without a sound device, the clock of the frames renders the sound.
  explicit Audio(bool isFake);
  ~Audio();

  static constexpr int kChannels = 64;

  Ref<Sound> loadSound(const std::string& file, Directory directory = Directory::kResource);
  Ref<Sound> loadStream(const std::string& file, Directory directory = Directory::kResource);
  /// The next play starts at the beginning; where it plays now, it starts anew. What fades out is over.
  void rewind(Sound& sound);
  /// Stops it wherever it plays, and lets go of its memory.
  void dispose(Sound& sound);

  struct Playing {
    int channel = 0;
    unsigned source = 0;
  };
  Playing play(const Ref<Sound>& sound, PlayParams params = {});

  /// These take one channel, or all with 0, and answer how many it concerned, or -1 for a channel that isn't there.
  int stop(int channel = 0);
  int pause(int channel = 0);
  int resume(int channel = 0);
  int fadeOut(int channel, double time);  ///< stops at its end
  int fade(int channel, double time, double volume);
  bool isPlaying(int channel) const;  ///< not while it is paused
  bool isPaused(int channel) const;
  int findFreeChannel() const;  ///< 0 when there is none

  /// From 0 to 1; the lower of the two counts. A channel keeps them from sound to sound. Channel 0 is the master
  /// volume.
  void setVolume(double volume, int channel = 0);
  double volume(int channel = 0) const;
  void setMaxVolume(double volume, int channel);
  double maxVolume(int channel) const;
  void setPitch(unsigned source, double pitch);

  /// Writes all that is heard from now on into a WAV file. Only where the frames render the sound.
  bool record(const std::string& path);

  // --- for the engine ---
  /// While the program is away, nothing is heard and every channel stays where it is.
  void suspendDevice();
  void resumeDevice();
  /// Moves everything on by the milliseconds of a frame.
  void update(double milliseconds);
  /// Stops all sounds without telling anybody.
  void endAll();

 private:
  struct State;
  std::unique_ptr<State> state;
};
