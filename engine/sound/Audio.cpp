#include "Audio.h"

#include <algorithm>
#include <array>
#include <condition_variable>
#include <deque>
#include <future>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "Application.h"
#include "PlayableSound.h"
#include "SoundDevice.h"

namespace {

constexpr double kLongestTurn = 50;              // milliseconds that are played before the sources are fed again
constexpr double kLastMoment = 200;              // in which every device has mixed its next piece
constexpr double kRoundingError = 1e-6;          // of frames that cannot be written exactly
constexpr std::int64_t kMostUnpacked = 1 << 25;  // frames of a sound that is loaded whole: 128 MB

/// One sound at a time, with its volume and what is still to happen to it.
struct Channel {
  ALuint source = 0;
  double volume = 1;
  double maxVolume = 1;

  Ref<PlayableSound> sound;  // while it plays or is paused
  bool isPaused = false;
  int plays = 0;  // still to be handed to the source
  PlayParams params;

  struct Fade {
    double from, to, time;
    double passed = 0;
    bool isOver() const { return passed > time - kRoundingError; }
    double now() const { return isOver() ? to : from + (to - from) * passed / time; }
  };
  std::optional<Fade> fade;    // moves the volume
  std::optional<Fade> ending;  // lowers it further, and stops the sound
};

/// What was stopped while it sounded. Cut off, it would crack: instead, its volume is nothing, to which the device
/// glides while it mixes its next piece.
struct Leaving {
  ALuint source;
  Ref<PlayableSound> sound;
  double time = kLastMoment;
};

/// Unpacks the sounds that were loaded, one after the other on a thread of its own. One that is played before its turn
/// has come is unpacked there.
class Unpacker {
 public:
  Unpacker() = default;
  ~Unpacker() {
    {
      const std::lock_guard lock(mutex);
      isEnding = true;
    }
    hasMore.notify_one();
    if (thread.joinable()) thread.join();
  }

  void add(const WholeSound& sound) {
    const std::lock_guard lock(mutex);
    waiting.push_back(sound.samples());
    if (!thread.joinable()) thread = std::thread([this] { work(); });
    hasMore.notify_one();
  }

 private:
  void work() {
    std::unique_lock lock(mutex);
    while (true) {
      hasMore.wait(lock, [this] { return isEnding || !waiting.empty(); });
      if (isEnding) return;
      const WholeSound::Samples next = std::move(waiting.front());
      waiting.pop_front();
      lock.unlock();
      next.wait();
      lock.lock();
    }
  }

  std::mutex mutex;
  std::condition_variable hasMore;
  std::deque<WholeSound::Samples> waiting;
  bool isEnding = false;
  std::thread thread;
};

struct Completion {
  Callback<bool> callback;
  bool isWhole;
};

ALuint newSource() {
  ALuint source = 0;
  alGenSources(1, &source);
  alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
  alSourcei(source, AL_DIRECT_CHANNELS_SOFT, AL_TRUE);
  return source;
}

bool isSourceIn(const Channel& channel, ALenum wanted) {
  ALint found = 0;
  alGetSourcei(channel.source, AL_SOURCE_STATE, &found);
  return found == wanted;
}

void applyVolume(const Channel& channel) {
  const double ending = channel.ending ? channel.ending->now() : 1;
  alSourcef(channel.source, AL_GAIN, static_cast<float>(std::min(channel.volume, channel.maxVolume) * ending));
}

}  // namespace

struct Audio::State {
  std::future<std::shared_ptr<SoundDevice>> opening;
  std::shared_ptr<SoundDevice> device;  // once it was needed
  std::array<Channel, kChannels> channels;
  std::vector<Leaving> leaving;
  double masterVolume = 1;
  std::vector<Completion> completions;
  std::optional<Unpacker> unpacker;  // none in a fake world, which is in no hurry

  void openDevice();
  Channel* find(int number) {
    return number > 0 && number <= kChannels ? &channels[static_cast<std::size_t>(number - 1)] : nullptr;
  }
  /// Does it to one channel, or to all with 0, and counts those that answer true.
  template <class F>
  int count(int number, F change);
  void start(Channel& channel);
  void finish(Channel& channel, bool isWhole);
  /// What fades out is over when it is rewound, and a stream also when it is played again.
  void endFadeOut(const Sound& sound);
  /// Gives back the sources of those that have left, or must.
  template <class Filter>
  void release(Filter isMeant);
  void moveOn(Channel& channel, double milliseconds);
};

void Audio::State::openDevice() {
  if (device) return;
  device = opening.get();
  for (Channel& channel : channels) channel.source = newSource();
  alListenerf(AL_GAIN, static_cast<float>(masterVolume));
}

template <class F>
int Audio::State::count(int number, F change) {
  if (number != 0) return find(number) ? change(*find(number)) : -1;
  return static_cast<int>(std::ranges::count_if(channels, change));
}

void Audio::State::start(Channel& channel) {
  channel.plays = channel.params.loops < 0 ? -1 : channel.params.loops + 1;
  channel.sound->feed(channel.source, channel.plays);
  applyVolume(channel);
  if (!channel.isPaused) alSourcePlay(channel.source);
}

void Audio::State::finish(Channel& channel, bool isWhole) {
  if (isSourceIn(channel, AL_PLAYING)) {
    channel.sound->markPlace(channel.source);
    alSourcef(channel.source, AL_GAIN, 0);
    leaving.push_back({channel.source, channel.sound});
    channel.source = newSource();
  } else {
    channel.sound->takeBack(channel.source);
  }
  channel.sound = nullptr;
  channel.isPaused = false;
  channel.fade.reset();
  channel.ending.reset();
  if (channel.params.onComplete) completions.push_back({std::move(channel.params.onComplete), isWhole});
  channel.params = {};
}

void Audio::State::endFadeOut(const Sound& sound) {
  for (Channel& channel : channels) {
    if (channel.sound.get() == &sound && channel.ending) finish(channel, false);
  }
}

template <class Filter>
void Audio::State::release(Filter isMeant) {
  std::erase_if(leaving, [&](Leaving& one) {
    if (!isMeant(one)) return false;
    one.sound->takeBack(one.source);
    alDeleteSources(1, &one.source);
    return true;
  });
}

void Audio::State::moveOn(Channel& channel, double milliseconds) {
  if (channel.fade) {
    channel.fade->passed += milliseconds;
    channel.volume = channel.fade->now();
    if (channel.fade->isOver()) channel.fade.reset();
  }
  if (channel.ending) channel.ending->passed += milliseconds;
  if (channel.ending && channel.ending->isOver()) return finish(channel, false);
  applyVolume(channel);
  if (channel.isPaused) return;

  std::optional<double>& duration = channel.params.duration;
  if (duration && (*duration -= milliseconds) < kRoundingError) return finish(channel, true);
  channel.sound->feed(channel.source, channel.plays);
  if (!isSourceIn(channel, AL_STOPPED)) return;
  ALint queued = 0;
  alGetSourcei(channel.source, AL_BUFFERS_QUEUED, &queued);
  if (queued == 0) return finish(channel, true);
  alSourcePlay(channel.source);  // a long frame has left it without anything to play
}

Audio::Audio(bool isFake) : state(std::make_unique<State>()) {
  SoundDevice::silenceLibraries();
  // Loudspeakers may take their time to open; a fake world opens nothing until something sounds.
  state->opening = std::async(isFake ? std::launch::deferred : std::launch::async,
                              [isFake] { return std::make_shared<SoundDevice>(isFake); });
  if (!isFake) state->unpacker.emplace();
}

Audio::~Audio() { endAll(); }

Ref<Sound> Audio::loadSound(const std::string& file, Directory directory) {
  auto reader = OggReader::open(app().files.path(file, directory).value_or(""));
  if (!reader || reader->length() > kMostUnpacked) return {};
  const auto sound = make<WholeSound>(std::move(reader));
  if (state->unpacker) state->unpacker->add(*sound);
  return sound;
}

Ref<Sound> Audio::loadStream(const std::string& file, Directory directory) {
  auto reader = OggReader::open(app().files.path(file, directory).value_or(""));
  return reader ? make<StreamedSound>(std::move(reader)) : Ref<Sound>();
}

void Audio::rewind(Sound& sound) {
  state->endFadeOut(sound);
  auto& rewound = static_cast<PlayableSound&>(sound);
  std::vector<Channel*> playing;
  for (Channel& channel : state->channels) {
    if (channel.sound.get() == &sound) playing.push_back(&channel);
  }
  for (Channel* channel : playing) rewound.takeBack(channel->source);
  rewound.rewind();
  for (Channel* channel : playing) state->start(*channel);
}

void Audio::dispose(Sound& sound) {
  const Ref<Sound> alive(&sound);
  for (Channel& channel : state->channels) {
    if (channel.sound == alive) state->finish(channel, false);
  }
  state->release([&](const Leaving& one) { return one.sound == alive; });
  static_cast<PlayableSound&>(sound).dispose();
}

Audio::Playing Audio::play(const Ref<Sound>& sound, PlayParams params) {
  if (sound && sound->isStream()) state->endFadeOut(*sound);
  const int number = params.channel == 0 ? findFreeChannel() : params.channel;
  Channel* const channel = state->find(number);
  if (!sound || !channel || channel->sound) return {};
  state->openDevice();
  const Ref<PlayableSound> playable(static_cast<PlayableSound*>(sound.get()));
  if (sound->isStream()) state->release([&](const Leaving& one) { return one.sound == playable; });
  if (!state->device->isOpen() || !playable->isReadyFor(state->device)) return {};
  channel->sound = playable;
  channel->params = std::move(params);
  alSourcef(channel->source, AL_PITCH, 1);
  state->start(*channel);
  return {number, channel->source};
}

int Audio::stop(int channel) {
  return state->count(channel, [this](Channel& stopped) {
    if (!stopped.sound) return false;
    state->finish(stopped, false);
    return true;
  });
}

int Audio::pause(int channel) {
  return state->count(channel, [](Channel& paused) {
    if (!paused.sound || paused.isPaused) return false;
    paused.isPaused = true;
    alSourcePause(paused.source);
    return true;
  });
}

int Audio::resume(int channel) {
  return state->count(channel, [](Channel& resumed) {
    if (!resumed.isPaused) return false;
    resumed.isPaused = false;
    // One that had ended when it was paused must not begin again.
    if (!isSourceIn(resumed, AL_STOPPED)) alSourcePlay(resumed.source);
    return true;
  });
}

int Audio::fade(int channel, double time, double volume) {
  return state->count(channel, [=](Channel& faded) {
    if (!faded.sound) return false;
    faded.fade = {.from = faded.volume, .to = std::clamp(volume, 0.0, 1.0), .time = time};
    return true;
  });
}

int Audio::fadeOut(int channel, double time) {
  return state->count(channel, [=](Channel& faded) {
    if (!faded.sound) return false;
    faded.ending = {.from = faded.ending ? faded.ending->now() : 1, .to = 0, .time = time};
    return true;
  });
}

bool Audio::isPlaying(int channel) const {
  const Channel* const found = state->find(channel);
  return found && found->sound && !found->isPaused;
}

bool Audio::isPaused(int channel) const {
  const Channel* const found = state->find(channel);
  return found && found->isPaused;
}

int Audio::findFreeChannel() const {
  const auto free = std::ranges::find_if(state->channels, [](const Channel& channel) { return !channel.sound; });
  return free == state->channels.end() ? 0 : static_cast<int>(free - state->channels.begin()) + 1;
}

void Audio::setVolume(double volume, int channel) {
  volume = std::clamp(volume, 0.0, 1.0);
  if (channel == 0) {
    state->masterVolume = volume;
    if (state->device) alListenerf(AL_GAIN, static_cast<float>(volume));
  } else if (Channel* const found = state->find(channel)) {
    found->volume = volume;
    found->fade.reset();
    if (state->device) applyVolume(*found);
  }
}

double Audio::volume(int channel) const {
  if (channel == 0) return state->masterVolume;
  const Channel* const found = state->find(channel);
  return found ? found->volume : 0;
}

void Audio::setMaxVolume(double volume, int channel) {
  Channel* const found = state->find(channel);
  if (!found) return;
  found->maxVolume = std::clamp(volume, 0.0, 1.0);
  if (state->device) applyVolume(*found);
}

double Audio::maxVolume(int channel) const {
  const Channel* const found = state->find(channel);
  return found ? found->maxVolume : 0;
}

void Audio::setPitch(unsigned source, double pitch) {
  if (state->device && pitch > 0) alSourcef(source, AL_PITCH, static_cast<float>(pitch));
}

void Audio::suspendDevice() {
  if (state->device) state->device->pause();
}

void Audio::resumeDevice() {
  if (state->device) state->device->resume();
}

void Audio::update(double milliseconds) {
  if (!state->device) return;
  const auto isBusy = [](const Channel& channel) { return channel.sound != nullptr; };
  for (double rest = milliseconds; rest > kRoundingError; rest -= kLongestTurn) {
    const double turn = std::min(rest, kLongestTurn);
    if (state->device->isRecording() || std::ranges::any_of(state->channels, isBusy)) state->device->render(turn);
    for (Channel& channel : state->channels) {
      if (channel.sound) state->moveOn(channel, turn);
    }
    state->release([turn](Leaving& one) { return (one.time -= turn) < 0; });
  }
  for (const Completion& completion : std::exchange(state->completions, {})) {
    app().guard([&] { completion.callback(completion.isWhole); });
  }
}

void Audio::endAll() {
  stop();
  state->release([](const Leaving&) { return true; });
  std::exchange(state->completions, {}).clear();
}

bool Audio::record(const std::string& path) {
  state->openDevice();
  return state->device->record(path);
}
