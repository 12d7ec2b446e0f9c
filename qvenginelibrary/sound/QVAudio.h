#pragma once

#include <map>
#include <unordered_map>
#include <vector>

#include "Audio.h"
#include "Handle.h"
#include "SoundInfo.h"
#include "StoredSwitch.h"

/// Plays the sounds of the game: `QVAudio->playSound(kSFXButton)`. Music and effects have a switch each, which the
/// player sets. All is silent while a video advert runs or the program is suspended, and goes on afterwards.
class SoundManager : public Counted {
 public:
  SoundManager();

  /// Answers nothing when the play is dropped: switched off, muted, during an advert or too soon after the last one.
  /// So is that of music that can be heard already, which goes on. The channel is 0 when it failed.
  using Played = std::optional<Audio::Playing>;
  Played playSound(const SoundInfo& sound, double volume = 1, double pitch = 1, Callback<bool> onComplete = {});
  /// Plays one of the list. Music without end is kept until the list is stopped.
  Played playSound(const SoundVariants& list, double volume = 1, double pitch = 1, Callback<bool> onComplete = {});

  /// Answers how many channels fell silent at once. With `shouldDispose` its file is let go of.
  int stopSound(const SoundInfo& sound, bool shouldDispose = false);
  /// Stops the one that played last, and begins the choice anew; nothing when none has played.
  std::optional<int> stopSound(const SoundVariants& list, bool shouldDispose = false);
  /// One that can be heard stays loaded, and music goes on where it ended when it is played again.
  void stopWithFadeOut(const SoundInfo& sound, double time, bool shouldDispose = false);
  void pauseSound(const SoundInfo& sound);
  void resumeSound(const SoundInfo& sound);
  /// Never louder than it was started.
  void setSoundVolume(const SoundInfo& sound, double volume);

  /// A sound that isn't loaded is loaded by its first play, which comes late.
  Ref<Sound> loadSound(const SoundInfo& sound);
  bool soundIsLoaded(const SoundInfo& sound) const { return loadedSounds.contains(&sound); }

  void loadSoundGroup(SoundGroup group);
  void pauseGroup(SoundGroup group);
  void resumeGroup(SoundGroup group);
  void stopGroup(SoundGroup group, bool shouldDispose = false);
  /// No sound of the group is played any more; with `keepPlaying`, those that can be heard end by themselves.
  void muteGroup(SoundGroup group, bool keepPlaying = false);
  void unmuteGroup(SoundGroup group);
  bool isGroupMuted(SoundGroup group) const;

  bool getEnableBgm() const { return isBgmEnabled && !temporarilyDisabled; }
  bool getEnableSfx() const { return isSfxEnabled && !temporarilyDisabled; }
  /// Switching off stops what plays; switching on starts nothing. With `force` it is done even if nothing changes.
  void setEnableBgm(bool enabled, bool force = false);
  void setEnableSfx(bool enabled, bool force = false);

  // These answer how many channels were stopped, paused or resumed.
  int stopChannels(const std::vector<int>& channels);
  int pauseChannels(const std::vector<int>& channels);
  int resumeChannels(const std::vector<int>& channels);
  void pauseAllChannels();
  void resumeAllChannels();
  // These answer how many channels fell silent at once.
  int stopBgm(bool shouldDispose = false);
  int stopSfx(bool shouldDispose = false);  ///< but those that outlive the switch
  int stopAll(bool shouldDispose = false);

 private:
  struct ListMemory {
    std::optional<std::size_t> lastChosen;
    double lastPlayed = 0;
  };

  Played start(const SoundInfo& sound, double volume, double pitch, Callback<bool> onComplete);
  std::vector<int> channelsOf(const SoundInfo& sound) const;
  bool isHeard(const SoundInfo& sound) const;
  bool isMuted(const SoundInfo& sound) const;
  template <class Filter>
  int stopLoaded(Filter isMeant, bool shouldDispose);
  void dispose(const SoundInfo& sound);
  Ref<Sound> handleOf(const SoundInfo& sound) const;
  void interrupt();
  void endInterruption();

  std::unordered_map<const SoundInfo*, Ref<Sound>> loadedSounds;
  std::map<int, const SoundInfo*> soundChannels;            // what last started on each
  std::unordered_map<const SoundInfo*, double> lastPlayed;  // of those that have an interval
  std::unordered_map<const SoundInfo*, ListMemory> lists;   // by their first member
  std::vector<SoundGroup> mutedGroups;

  StoredSwitch isBgmEnabled, isSfxEnabled;
  bool temporarilyDisabled = false;  // by a video advert
  bool isSuspended = false;
  std::vector<int> interrupted;  // channels that go on when both are over
};

inline constexpr Handle<SoundManager> QVAudio{"qvenginelibrary.QVAudio"};
