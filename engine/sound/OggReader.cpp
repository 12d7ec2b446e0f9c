/*
 * Feeds an SDL file to vorbisfile through callbacks and hands out 16-bit stereo frames. The
 * constructor leaves `frames` at 0 when it gives up, and open() turns such a reader into null.
 * After that, seek() and read() share two states: a set `silentPlace` replaces the decoder with a
 * mere counter, and `isBroken` keeps both from calling the decoder again.
 */
#include "OggReader.h"

#include <SDL_rwops.h>

#include <algorithm>

namespace {
constexpr int kBytesPerSample = sizeof(std::int16_t);
constexpr std::size_t kMostSamples = 1 << 16;    // for one call of the decoder
constexpr std::size_t kMostReserved = 16 << 20;  // a damaged file may claim any length
constexpr int kLowestRate = 4000, kHighestRate = 192000;
constexpr int kLittleEndian = 0, kSigned = 1;

SDL_RWops* fileOf(void* source) { return static_cast<SDL_RWops*>(source); }

/// SDL opens what lies in the program's package on phones, too.
constexpr ov_callbacks kFileCalls = {
    [](void* into, std::size_t size, std::size_t count, void* source) {
      return SDL_RWread(fileOf(source), into, size, count);
    },
    [](void* source, ogg_int64_t offset, int from) { return SDL_RWseek(fileOf(source), offset, from) < 0 ? -1 : 0; },
    [](void* source) { return SDL_RWclose(fileOf(source)); },
    [](void* source) { return static_cast<long>(SDL_RWtell(fileOf(source))); }};
}  // namespace

std::unique_ptr<OggReader> OggReader::open(const std::string& path) {
  std::unique_ptr<OggReader> reader(new OggReader(path));
  const bool isPlayable = reader->frames > 0 && (reader->voices == 1 || reader->voices == 2) &&
                          reader->frameRate >= kLowestRate && reader->frameRate <= kHighestRate;
  return isPlayable ? std::move(reader) : nullptr;
}

OggReader::OggReader(const std::string& path) {
  SDL_RWops* const source = SDL_RWFromFile(path.c_str(), "rb");
  if (!source) return;
  // On failure vorbisfile leaves the source to its caller, so it is closed here. After success
  // ov_clear() closes it through the callbacks.
  if (ov_open_callbacks(source, &file, nullptr, 0, kFileCalls) != 0) {
    SDL_RWclose(source);
    return;
  }
  if (ov_streams(&file) != 1) return;  // several sounds, each with voices and a rate of its own
  const vorbis_info* const facts = ov_info(&file, -1);
  voices = facts->channels;
  // Clamped before the narrowing to int, yet still outside the accepted range: a rate of 500000
  // becomes 192001, which open() refuses.
  frameRate = static_cast<int>(std::clamp(facts->rate, 0L, kHighestRate + 1L));
  frames = ov_pcm_total(&file, -1);
}

OggReader::~OggReader() { ov_clear(&file); }

void OggReader::seek(std::int64_t frame) {
  if (silentPlace) {
    silentPlace = frame;
    return;
  }
  if (!isBroken) isBroken = ov_pcm_seek(&file, frame) != 0;
}

std::size_t OggReader::read(std::vector<std::int16_t>& samples, std::size_t most) {
  const std::size_t start = samples.size();
  if (silentPlace) {
    const std::size_t taking = std::min(most, static_cast<std::size_t>(frames - *silentPlace));
    // The added samples are zero, which is silence.
    samples.resize(start + 2 * taking);
    *silentPlace += static_cast<std::int64_t>(taking);
    return taking;
  }
  samples.reserve(start + std::min(2 * most, kMostReserved));
  const std::size_t wanted = most * static_cast<std::size_t>(voices);
  std::size_t taken = 0;
  while (taken < wanted && !isBroken) {
    // One call of ov_read() may give less than was asked for, so the loop goes on until `wanted`
    // is reached or the sound ends. 65536 samples make 131072 bytes, which fits the int it takes.
    const std::size_t room = std::min(wanted - taken, kMostSamples);
    samples.resize(start + taken + room);
    // Computed anew in each round, since resize() may have moved the samples.
    char* const into = reinterpret_cast<char*>(samples.data() + start + taken);
    const long bytes = ov_read(&file, into, static_cast<int>(room) * kBytesPerSample, kLittleEndian, kBytesPerSample,
                               kSigned, nullptr);
    if (bytes == OV_HOLE) continue;  // a damaged place: what follows it can still be heard
    isBroken = bytes < 0;
    if (bytes <= 0) break;
    taken += static_cast<std::size_t>(bytes) / kBytesPerSample;
  }
  const std::size_t taking = taken / static_cast<std::size_t>(voices);
  // Cuts off room that was not filled, or, with one voice, makes place for the second copy.
  samples.resize(start + 2 * taking);
  std::int16_t* const into = samples.data() + start;
  if (voices == 1) {
    // Runs from the back so that no sample is overwritten before it is copied: of three, the last
    // goes to 4 and 5, then the middle one to 2 and 3.
    for (std::size_t i = taking; i-- > 0;) into[2 * i] = into[2 * i + 1] = into[i];
  }
  return taking;
}
