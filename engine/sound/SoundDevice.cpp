#include "SoundDevice.h"

#include <AL/efx.h>
#include <dlfcn.h>

#include <array>
#include <cmath>
#include <cstdlib>

namespace {

constexpr int kRate = 44100;  // of the sound that is rendered here
constexpr int kVoices = 2;
constexpr std::uint16_t kBytesPerFrame = kVoices * sizeof(std::int16_t);
constexpr double kRoundingError = 1e-6;

// No effects are used; each voice would hold room for them. The limiter keeps the loudest moments from distorting.
constexpr ALCint kPlainStereo[] = {
    ALC_HRTF_SOFT, ALC_FALSE, ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, ALC_MAX_AUXILIARY_SENDS, 0, 0};
using Attributes = std::array<ALCint, 13>;
constexpr Attributes renderedStereo(int rate, bool isLimited) {
  return {ALC_HRTF_SOFT,
          ALC_FALSE,
          ALC_FREQUENCY,
          rate,
          ALC_FORMAT_CHANNELS_SOFT,
          ALC_STEREO_SOFT,
          ALC_FORMAT_TYPE_SOFT,
          ALC_SHORT_SOFT,
          ALC_OUTPUT_LIMITER_SOFT,
          isLimited,
          ALC_MAX_AUXILIARY_SENDS,
          0,
          0};
}
/// What nobody hears only has to take its time. At a fifth of the rate, a frame of the screen still has a whole number
/// of samples, and sounds end in the same one as ever.
constexpr int kUnheardRate = kRate / 5;

/// The head of a WAV file, as it lies on the disk.
struct WavHeader {
  char riff[4] = {'R', 'I', 'F', 'F'};
  std::uint32_t followingBytes;
  char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
  std::uint32_t formatBytes = 16;
  std::uint16_t format = 1;  // plain samples
  std::uint16_t voices = kVoices;
  std::uint32_t rate = kRate;
  std::uint32_t bytesPerSecond = kRate * kBytesPerFrame;
  std::uint16_t bytesPerFrame = kBytesPerFrame;
  std::uint16_t bitsPerSample = 16;
  char data[4] = {'d', 'a', 't', 'a'};
  std::uint32_t dataBytes;
};
static_assert(sizeof(WavHeader) == 44);
constexpr std::uint32_t kHeaderBytesCounted = 36;  // all but the first two fields

template <class Function>
Function find(ALCdevice* device, const char* name) {
  return reinterpret_cast<Function>(alcGetProcAddress(device, name));
}

void ignoreAlsaError(const char*, int, const char*, int, const char*, ...) {}

}  // namespace

void SoundDevice::silenceLibraries() {
  setenv("ALSOFT_LOGLEVEL", "0", false);  // whoever looks for a fault sets it himself
  // OpenAL loads ALSA only where there is one, and so do we. It stays loaded as long as the program.
  void* const alsa = dlopen("libasound.so.2", RTLD_NOW);
  if (!alsa) return;
  using ErrorHandler = void (*)(const char*, int, const char*, int, const char*, ...);
  const auto setErrorHandler = reinterpret_cast<int (*)(ErrorHandler)>(dlsym(alsa, "snd_lib_error_set_handler"));
  if (setErrorHandler) setErrorHandler(ignoreAlsaError);
}

SoundDevice::SoundDevice(bool isFake) {
  if (!isFake) device = alcOpenDevice(nullptr);
  if (!device) openBuffer();
  if (!device) return;
  rate = kUnheardRate;
  context = alcCreateContext(device, isRendering() ? renderedStereo(rate, false).data() : kPlainStereo);
  alcMakeContextCurrent(context);
}

void SoundDevice::openBuffer() {
  const auto open = find<LPALCLOOPBACKOPENDEVICESOFT>(nullptr, "alcLoopbackOpenDeviceSOFT");
  if (open) device = open(nullptr);
  if (device) renderSamples = find<LPALCRENDERSAMPLESSOFT>(device, "alcRenderSamplesSOFT");
}

SoundDevice::~SoundDevice() {
  if (isRecording()) writeHeader();
  alcMakeContextCurrent(nullptr);
  if (context) alcDestroyContext(context);
  if (device) alcCloseDevice(device);
}

void SoundDevice::render(double milliseconds) {
  if (!isRendering()) return;
  pending += milliseconds * rate / 1000;
  const double frames = std::floor(pending + kRoundingError);
  pending -= frames;
  rendered.resize(static_cast<std::size_t>(frames) * kVoices);
  renderSamples(device, rendered.data(), static_cast<ALCsizei>(frames));
  if (!isRecording()) return;
  const std::size_t bytes = rendered.size() * sizeof rendered[0];
  recording.write(reinterpret_cast<const char*>(rendered.data()), static_cast<std::streamsize>(bytes));
  recordedBytes += static_cast<std::uint32_t>(bytes);
}

bool SoundDevice::record(const std::string& path) {
  if (!isRendering()) return false;
  if (isRecording()) {
    writeHeader();
  } else {
    const auto reset = find<LPALCRESETDEVICESOFT>(device, "alcResetDeviceSOFT");
    if (!reset || !reset(device, renderedStereo(kRate, true).data())) return false;
    rate = kRate;
  }
  recording = std::ofstream(path, std::ios::binary);
  recordedBytes = 0;
  writeHeader();
  return recording.good();
}

void SoundDevice::writeHeader() {
  const WavHeader header{.followingBytes = recordedBytes + kHeaderBytesCounted, .dataBytes = recordedBytes};
  recording.seekp(0);
  recording.write(reinterpret_cast<const char*>(&header), sizeof header);
}

void SoundDevice::pause() {
  const auto pauseDevice = find<LPALCDEVICEPAUSESOFT>(device, "alcDevicePauseSOFT");
  if (!isRendering() && pauseDevice) pauseDevice(device);
}

void SoundDevice::resume() {
  const auto resumeDevice = find<LPALCDEVICERESUMESOFT>(device, "alcDeviceResumeSOFT");
  if (!isRendering() && resumeDevice) resumeDevice(device);
}
