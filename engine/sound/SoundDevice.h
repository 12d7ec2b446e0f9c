#pragma once

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <cstdint>
#include <fstream>
#include <string>
#include <vector>

/// Where the sound goes: to the machine's loudspeakers, or, without them, into a buffer that is filled frame by frame.
class SoundDevice {
 public:
  /// The libraries behind it write on the console about every machine without loudspeakers. This is no error here.
  /// Changes the environment: call it before other threads run.
  static void silenceLibraries();

  explicit SoundDevice(bool isFake);
  ~SoundDevice();
  SoundDevice(const SoundDevice&) = delete;

  bool isOpen() const { return context != nullptr; }
  bool isRendering() const { return renderSamples != nullptr; }
  bool isRecording() const { return recording.is_open(); }
  /// Whether anybody hears the sounds. What is first played while nobody does stays silent, and only takes its time.
  bool isHeard() const { return !isRendering() || isRecording(); }

  /// Renders the sound of so many milliseconds, if that is needed.
  void render(double milliseconds);
  /// From now on into a WAV file.
  bool record(const std::string& path);
  void pause();
  void resume();

 private:
  void openBuffer();
  void writeHeader();

  ALCdevice* device = nullptr;
  ALCcontext* context = nullptr;
  LPALCRENDERSAMPLESSOFT renderSamples = nullptr;
  int rate = 0;        ///< of what is rendered
  double pending = 0;  ///< frames of sound whose time has come, and the fraction that is left of them
  std::vector<std::int16_t> rendered;
  std::ofstream recording;
  std::uint32_t recordedBytes = 0;
};
