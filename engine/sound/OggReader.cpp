#include "OggReader.h"

#include <SDL_rwops.h>

#include <algorithm>

namespace {
constexpr int kBytesPerSample = sizeof(std::int16_t);
constexpr std::size_t kMostSamples = 1 << 20;  // for one call of the decoder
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
  const bool isPlayable = reader->frames > 0 && (reader->voices == 1 || reader->voices == 2);
  return isPlayable ? std::move(reader) : nullptr;
}

OggReader::OggReader(const std::string& path) {
  SDL_RWops* const source = SDL_RWFromFile(path.c_str(), "rb");
  if (!source) return;
  if (ov_open_callbacks(source, &file, nullptr, 0, kFileCalls) != 0) {
    SDL_RWclose(source);
    return;
  }
  const vorbis_info* const facts = ov_info(&file, -1);
  voices = facts->channels;
  frameRate = static_cast<int>(facts->rate);
  frames = ov_pcm_total(&file, -1);
}

OggReader::~OggReader() { ov_clear(&file); }

std::size_t OggReader::read(std::vector<std::int16_t>& samples, std::size_t most) {
  const std::size_t start = samples.size();
  samples.resize(start + 2 * most);
  std::int16_t* const into = samples.data() + start;
  const std::size_t wanted = most * static_cast<std::size_t>(voices);
  std::size_t taken = 0;
  while (taken < wanted) {
    const auto room = static_cast<int>(std::min(wanted - taken, kMostSamples)) * kBytesPerSample;
    const long bytes =
        ov_read(&file, reinterpret_cast<char*>(into + taken), room, kLittleEndian, kBytesPerSample, kSigned, nullptr);
    if (bytes == OV_HOLE) continue;  // a damaged place: what follows it can still be heard
    if (bytes <= 0) break;
    taken += static_cast<std::size_t>(bytes) / kBytesPerSample;
  }
  const std::size_t taking = taken / static_cast<std::size_t>(voices);
  if (voices == 1) {
    for (std::size_t i = taking; i-- > 0;) into[2 * i] = into[2 * i + 1] = into[i];
  }
  samples.resize(start + 2 * taking);
  return taking;
}
