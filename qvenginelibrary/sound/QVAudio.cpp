#include "QVAudio.h"

#include "Application.h"
#include "Clock.h"
#include "Console.h"
#include "QVNotification.h"
#include "Random.h"

namespace {

constexpr char kBgmKey[] = "kQVBgmEnabled", kSfxKey[] = "kQVSfxEnabled";

/// Remembers a play that is accepted.
bool isTooSoon(std::optional<double> minimumInterval, double& lastPlayed) {
  if (!minimumInterval) return false;
  const double now = app().clock.now();
  if (now - lastPlayed <= *minimumInterval) return true;
  lastPlayed = now;
  return false;
}

std::size_t choose(const SoundVariants& list, std::optional<std::size_t> last) {
  const std::size_t count = list.members.size();
  if (list.mode == SoundVariants::Mode::kSequentialLoop) return last ? (*last + 1) % count : 0;
  if (count == 1) return 0;
  const auto oneOf = [](std::size_t many) {
    return static_cast<std::size_t>(app().random.whole(0, static_cast<std::int64_t>(many) - 1));
  };
  if (!last) return oneOf(count);
  const std::size_t other = oneOf(count - 1);
  return other < *last ? other : other + 1;
}

bool isLoopingMusic(const SoundInfo& sound) { return sound.isBackground && sound.loops < 0; }

/// Tries its channels one after the other.
Audio::Playing playOnFreeChannel(const SoundInfo& sound, const Ref<Sound>& handle, Callback<bool> onComplete) {
  PlayParams params{.loops = sound.loops, .duration = sound.duration, .onComplete = std::move(onComplete)};
  if (sound.channel.empty()) return app().audio.play(handle, std::move(params));
  Audio::Playing playing;
  for (const int channel : sound.channel) {
    params.channel = channel;
    playing = app().audio.play(handle, params);
    if (playing.channel != 0) break;
  }
  return playing;
}

/// Answers how many channels it concerned.
int forEachChannel(const std::vector<int>& channels, int (Audio::*operation)(int)) {
  int concerned = 0;
  for (const int channel : channels) concerned += std::max(0, (app().audio.*operation)(channel));
  return concerned;
}

/// Calls the function with every single sound of the group.
template <class F>
void forEachSound(SoundGroup group, F function) {
  for (const GroupedSound& member : group) {
    if (const auto* sound = std::get_if<std::reference_wrapper<const SoundInfo>>(&member)) function(sound->get());
  }
}

}  // namespace

SoundManager::SoundManager() : isBgmEnabled(kBgmKey, true), isSfxEnabled(kSfxKey, true) {
  QVNotification->register_(kQVAdsWillStartVideo, *this, Callable([this] {
                              temporarilyDisabled = true;
                              interrupt();
                            }));
  QVNotification->register_(kQVAdsDidStopVideo, *this, Callable([this] {
                              temporarilyDisabled = false;
                              endInterruption();
                            }));
  app().events.addListener("system", *this, [this](const SystemEvent& event) {
    if (event.type == "suspend") {
      isSuspended = true;
      interrupt();
    } else if (event.type == "resume") {
      isSuspended = false;
      endInterruption();
    }
  });
  app().audio.setVolume(1);
}

// --- playing -------------------------------------------------------------------------------------------------------

SoundManager::Played SoundManager::playSound(const SoundInfo& sound, double volume, double pitch,
                                             Callback<bool> onComplete) {
  if (sound.minimumInterval && isTooSoon(sound.minimumInterval, lastPlayed[&sound])) return {};
  return start(sound, volume, pitch, std::move(onComplete));
}

SoundManager::Played SoundManager::playSound(const SoundVariants& list, double volume, double pitch,
                                             Callback<bool> onComplete) {
  ListMemory& memory = lists[list.members.data()];
  if (isTooSoon(list.minimumInterval, memory.lastPlayed)) return {};
  if (memory.lastChosen && isLoopingMusic(list.members[*memory.lastChosen])) {
    return playSound(list.members[*memory.lastChosen], volume, pitch, std::move(onComplete));
  }
  memory.lastChosen = choose(list, memory.lastChosen);
  return start(list.members[*memory.lastChosen], volume, pitch, std::move(onComplete));
}

SoundManager::Played SoundManager::start(const SoundInfo& sound, double volume, double pitch,
                                         Callback<bool> onComplete) {
  if (!(sound.isBackground ? getEnableBgm() : getEnableSfx()) || isMuted(sound)) return {};
  if (!soundIsLoaded(sound) && sound.mediaAPIType != MediaAPIType::kSound) {
    app().console.print("WARNING : QVAudio : playSound - playing sound was not loaded (will load sound file: '" +
                        std::string(sound.file.path()) + "')");
    loadSound(sound);
  }

  const Ref<Sound> handle = handleOf(sound);
  if (handle && handle->isStream() && isHeard(sound)) return {};
  const Audio::Playing playing = playOnFreeChannel(sound, handle, std::move(onComplete));
  if (playing.channel == 0) {
    app().console.print("WARNING: QVAudio : playSound - Failed on Audio::play with '" + std::string(sound.file.path()) +
                        "'");
    return playing;
  }

  soundChannels[playing.channel] = &sound;
  Audio& audio = app().audio;
  audio.setVolume(volume, playing.channel);
  audio.setMaxVolume(volume, playing.channel);
  audio.setPitch(playing.source, pitch);
  if (sound.fadein > 0) {
    audio.setVolume(0, playing.channel);
    audio.fade(playing.channel, sound.fadein, 1);
  }
  return playing;
}

int SoundManager::stopSound(const SoundInfo& sound, bool shouldDispose) {
  if (sound.fadeout > 0) {
    stopWithFadeOut(sound, sound.fadeout, shouldDispose);
    return 0;
  }
  const int stopped = stopChannels(channelsOf(sound));
  if (shouldDispose) {
    dispose(sound);
  } else if (const Ref<Sound> loaded = handleOf(sound); loaded && loaded->isStream()) {
    app().audio.rewind(*loaded);  // others always start at their beginning
  }
  return stopped;
}

std::optional<int> SoundManager::stopSound(const SoundVariants& list, bool shouldDispose) {
  const auto last = std::exchange(lists[list.members.data()].lastChosen, {});
  return last ? std::optional(stopSound(list.members[*last], shouldDispose)) : std::nullopt;
}

void SoundManager::stopWithFadeOut(const SoundInfo& sound, double time, bool shouldDispose) {
  const std::vector<int> channels = channelsOf(sound);
  for (const int channel : channels) {
    app().audio.fadeOut(channel, time);
    soundChannels.erase(channel);
  }
  if (channels.empty() && shouldDispose) dispose(sound);
}

void SoundManager::pauseSound(const SoundInfo& sound) { pauseChannels(channelsOf(sound)); }
void SoundManager::resumeSound(const SoundInfo& sound) { resumeChannels(channelsOf(sound)); }

void SoundManager::setSoundVolume(const SoundInfo& sound, double volume) {
  for (const int channel : channelsOf(sound)) app().audio.setVolume(volume, channel);
}

std::vector<int> SoundManager::channelsOf(const SoundInfo& sound) const {
  std::vector<int> channels;
  for (const auto& [channel, playing] : soundChannels) {
    if (playing == &sound) channels.push_back(channel);
  }
  return channels;
}

// --- loading -------------------------------------------------------------------------------------------------------

Ref<Sound> SoundManager::loadSound(const SoundInfo& sound) {
  if (soundIsLoaded(sound)) return {};
  const std::string file(sound.file.path());
  check(!file.empty(), "ERROR : QVAudio : loadSound - sound.file not found!");
  const Ref<Sound> loaded = sound.isBackground ? app().audio.loadStream(file) : app().audio.loadSound(file);
  if (loaded) loadedSounds[&sound] = loaded;
  return loaded;
}

void SoundManager::dispose(const SoundInfo& sound) {
  const Ref<Sound> loaded = handleOf(sound);
  if (!loaded) return;
  app().audio.dispose(*loaded);
  loadedSounds.erase(&sound);
}

Ref<Sound> SoundManager::handleOf(const SoundInfo& sound) const {
  const auto loaded = loadedSounds.find(&sound);
  return loaded == loadedSounds.end() ? Ref<Sound>() : loaded->second;
}

// --- groups --------------------------------------------------------------------------------------------------------

void SoundManager::loadSoundGroup(SoundGroup group) {
  for (const GroupedSound& member : group) {
    if (std::holds_alternative<SoundVariants>(member)) {
      app().console.print("QVAudio : WARNING : Trying to load an array of sounds, skipped.");
    } else {
      loadSound(std::get<std::reference_wrapper<const SoundInfo>>(member));
    }
  }
}

void SoundManager::pauseGroup(SoundGroup group) {
  forEachSound(group, [this](const SoundInfo& sound) { pauseSound(sound); });
}

void SoundManager::resumeGroup(SoundGroup group) {
  forEachSound(group, [this](const SoundInfo& sound) { resumeSound(sound); });
}

void SoundManager::stopGroup(SoundGroup group, bool shouldDispose) {
  for (const GroupedSound& member : group) {
    std::visit([&](const auto& sound) { stopSound(sound, shouldDispose); }, member);
  }
}

void SoundManager::muteGroup(SoundGroup group, bool keepPlaying) {
  if (!keepPlaying) stopGroup(group);
  if (!isGroupMuted(group)) mutedGroups.push_back(group);
}

void SoundManager::unmuteGroup(SoundGroup group) {
  std::erase_if(mutedGroups, [&](SoundGroup muted) { return muted.data() == group.data(); });
}

bool SoundManager::isGroupMuted(SoundGroup group) const {
  return std::ranges::any_of(mutedGroups, [&](SoundGroup muted) { return muted.data() == group.data(); });
}

bool SoundManager::isHeard(const SoundInfo& sound) const {
  return std::ranges::any_of(channelsOf(sound), [](int channel) { return app().audio.isPlaying(channel); });
}

bool SoundManager::isMuted(const SoundInfo& sound) const {
  bool isFound = false;
  for (const SoundGroup group : mutedGroups) {
    forEachSound(group, [&](const SoundInfo& member) { isFound = isFound || &member == &sound; });
  }
  return isFound;
}

// --- all together --------------------------------------------------------------------------------------------------

void SoundManager::setEnableBgm(bool enabled, bool force) {
  if (isBgmEnabled.set(enabled, force) && !enabled) stopBgm();
}

void SoundManager::setEnableSfx(bool enabled, bool force) {
  if (isSfxEnabled.set(enabled, force) && !enabled) stopSfx();
}

template <class Filter>
int SoundManager::stopLoaded(Filter isMeant, bool shouldDispose) {
  std::vector<const SoundInfo*> meant;  // a disposed one leaves the map
  for (const auto& [sound, handle] : loadedSounds) {
    if (isMeant(*sound)) meant.push_back(sound);
  }
  int stopped = 0;
  for (const SoundInfo* sound : meant) stopped += stopSound(*sound, shouldDispose);
  return stopped;
}

int SoundManager::stopBgm(bool shouldDispose) {
  return stopLoaded([](const SoundInfo& sound) { return sound.isBackground; }, shouldDispose);
}

int SoundManager::stopSfx(bool shouldDispose) {
  return stopLoaded([](const SoundInfo& sound) { return !sound.isBackground && !sound.dontStopSoundWhenDisablingSfx; },
                    shouldDispose);
}

int SoundManager::stopAll(bool shouldDispose) {
  return stopLoaded([](const SoundInfo&) { return true; }, shouldDispose);
}

int SoundManager::stopChannels(const std::vector<int>& channels) {
  for (const int channel : channels) soundChannels.erase(channel);
  return forEachChannel(channels, &Audio::stop);
}

int SoundManager::pauseChannels(const std::vector<int>& channels) { return forEachChannel(channels, &Audio::pause); }
int SoundManager::resumeChannels(const std::vector<int>& channels) { return forEachChannel(channels, &Audio::resume); }

void SoundManager::pauseAllChannels() {
  for (const auto& [channel, sound] : soundChannels) app().audio.pause(channel);
}

void SoundManager::resumeAllChannels() {
  for (const auto& [channel, sound] : soundChannels) app().audio.resume(channel);
}

// --- adverts and suspension ----------------------------------------------------------------------------------------

void SoundManager::interrupt() {
  for (const auto& [channel, sound] : soundChannels) {
    if (!app().audio.isPlaying(channel)) continue;
    app().audio.pause(channel);
    interrupted.push_back(channel);
  }
}

void SoundManager::endInterruption() {
  if (temporarilyDisabled || isSuspended) return;
  for (const int channel : std::exchange(interrupted, {})) app().audio.resume(channel);
}
