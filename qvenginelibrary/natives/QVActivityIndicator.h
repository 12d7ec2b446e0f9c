#pragma once

#include "Handle.h"
#include "NativeInterface.h"

/// Blocks the screen while the player has to wait. Newer Android devices show a dialogue of their own for it, if the
/// build has that plug-in. Once loaded, it also serves whoever asks the engine for the indicator.
class ActivityIndicator : public Counted {
 public:
  ActivityIndicator();
  ~ActivityIndicator() override;

  /// Not counted: one call takes it away.
  void setActivityIndicator(bool isShown);

 private:
  Value progressDialogue;  // absent where the engine's indicator serves
  EntryPoint<void(bool)>::Operation originalSetActivityIndicator;
};

inline constexpr Handle<ActivityIndicator> QVActivityIndicator{"qvenginelibrary.QVActivityIndicator"};
