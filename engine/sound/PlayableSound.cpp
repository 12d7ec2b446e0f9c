#include "PlayableSound.h"

#include <cmath>
#include <utility>

namespace {

constexpr double kAhead = 2000;  // milliseconds that a source has in store, for when a frame takes long
constexpr double kPiece = 100;   // milliseconds of a stream that are unpacked at a time
constexpr int kBytesPerFrame = 2 * sizeof(std::int16_t);
constexpr int kPiecesPerFeed = 3;  // so that no frame waits for all of them

ALsizei bytesOf(const std::vector<std::int16_t>& samples) {
  return static_cast<ALsizei>(samples.size() * sizeof samples[0]);
}

int countOf(ALuint source, ALenum what) {
  ALint count = 0;
  alGetSourcei(source, what, &count);
  return count;
}

/// Leaves it as if it had never played. One that was only stopped would take whatever it gets next for played.
void clear(ALuint source) {
  alSourceRewind(source);
  alSourcei(source, AL_BUFFER, 0);
}

}  // namespace

PlayableSound::PlayableSound(const OggReader& reader)
    : milliseconds(static_cast<double>(reader.length()) * 1000 / reader.rate()), rate(reader.rate()) {}

void PlayableSound::fill(ALuint buffer, const std::vector<std::int16_t>& samples) const {
  alBufferData(buffer, AL_FORMAT_STEREO16, samples.data(), bytesOf(samples), rate);
}

// --- whole sounds ----------------------------------------------------------------------------------------------------

WholeSound::WholeSound(std::unique_ptr<OggReader> reader)
    : PlayableSound(*reader), unpacked(std::async(std::launch::deferred, [opened = std::move(reader)]() mutable {
        const std::unique_ptr<OggReader> from = std::move(opened);  // whose memory is not needed any longer
        std::vector<std::int16_t> samples;
        from->read(samples, static_cast<std::size_t>(from->length()));
        return samples;
      })) {}

bool WholeSound::isReadyFor(const std::shared_ptr<SoundDevice>& output) {
  if (unpacked.valid()) {
    device = output;
    alGenBuffers(1, &buffer);
    if (output->isHeard()) {
      fill(buffer, unpacked.get());
    } else {
      const std::vector<std::uint8_t> silence(static_cast<std::size_t>(std::llround(milliseconds * rate / 1000)), 128);
      alBufferData(buffer, AL_FORMAT_MONO8, silence.data(), static_cast<ALsizei>(silence.size()), rate);
    }
    unpacked = {};
  }
  return buffer != 0;
}

void WholeSound::feed(ALuint source, int& plays) {
  for (int played = countOf(source, AL_BUFFERS_PROCESSED); played > 0; --played) {
    ALuint ignored = 0;
    alSourceUnqueueBuffers(source, 1, &ignored);
  }
  // The next repeat must wait behind the one that is heard.
  for (int queued = countOf(source, AL_BUFFERS_QUEUED); plays != 0; ++queued) {
    if (queued > 1 && queued * milliseconds >= kAhead) return;
    alSourceQueueBuffers(source, 1, &buffer);
    if (plays > 0) --plays;
  }
}

void WholeSound::takeBack(ALuint source) { clear(source); }

void WholeSound::dispose() {
  unpacked = {};
  if (buffer && !device.expired()) alDeleteBuffers(1, &buffer);
  buffer = 0;
}

// --- streams ---------------------------------------------------------------------------------------------------------

StreamedSound::StreamedSound(std::unique_ptr<OggReader> opened) : PlayableSound(*opened), reader(std::move(opened)) {}

bool StreamedSound::isReadyFor(const std::shared_ptr<SoundDevice>& output) {
  if (reader && buffers.empty()) {
    device = output;
    buffers.resize(static_cast<std::size_t>(kAhead / kPiece));
    alGenBuffers(static_cast<ALsizei>(buffers.size()), buffers.data());
    free = buffers;
    if (!output->isHeard()) reader->mute();
  }
  return reader && free.size() == buffers.size();
}

void StreamedSound::feed(ALuint source, int& plays) {
  if (start) reader->seek(*std::exchange(start, std::nullopt));
  for (int played = countOf(source, AL_BUFFERS_PROCESSED); played > 0; --played) {
    ALuint buffer = 0;
    ALint bytes = 0;
    alSourceUnqueueBuffers(source, 1, &buffer);
    alGetBufferi(buffer, AL_SIZE, &bytes);
    framesAhead -= bytes / kBytesPerFrame;
    free.push_back(buffer);
  }
  for (int i = 0; i < kPiecesPerFeed && !free.empty() && unpackPiece(plays); ++i) {
    fill(free.back(), piece);
    alSourceQueueBuffers(source, 1, &free.back());
    free.pop_back();
    framesAhead += bytesOf(piece) / kBytesPerFrame;
  }
}

/// The end of the sound and its next beginning lie in one piece: nothing can come between them.
bool StreamedSound::unpackPiece(int& plays) {
  piece.clear();
  const auto wanted = static_cast<std::size_t>(rate * kPiece / 1000);
  bool isAtStart = false;  // again, after an end
  for (std::size_t frames = 0; frames < wanted && plays != 0;) {
    const std::size_t taken = reader->read(piece, wanted - frames);
    frames += taken;
    const bool isUnreadable = std::exchange(isAtStart, taken == 0);
    if (taken > 0) continue;
    if (isUnreadable) plays = 1;
    if (plays > 0) --plays;
    if (plays != 0) reader->seek(0);
  }
  return !piece.empty();
}

void StreamedSound::markPlace(ALuint source) {
  const std::int64_t heard = reader->position() - framesAhead + countOf(source, AL_SAMPLE_OFFSET);
  start = (heard % reader->length() + reader->length()) % reader->length();
}

void StreamedSound::takeBack(ALuint source) {
  if (!start) markPlace(source);
  clear(source);
  free = buffers;
  framesAhead = 0;
}

void StreamedSound::dispose() {
  if (!device.expired()) alDeleteBuffers(static_cast<ALsizei>(buffers.size()), buffers.data());
  buffers.clear();
  free.clear();
  reader.reset();
}
