#pragma once

#include <optional>
#include <string>

#include "Group.h"
#include "Handle.h"
#include "Transitions.h"

class Image;

struct LoadingScreenParams {
  std::optional<double> barX{}, barY{};  ///< centre of the bar; absent is the middle of the screen and 100 units below
  double loadTime = 5000;                ///< how long the bar takes to fill, in milliseconds
  std::string textFont{};
  Value sceneParams{};  ///< for the scene that is entered
};

/// Goes on with the picture that the system shows while the program starts, with a bar that fills in front of it.
/// There is one loading screen at a time.
class LoadingScreen : public Counted {
 public:
  /// Enters the scene when the bar is full. On machines that show no launch picture it is entered at once.
  void gotoSceneWithLoading(const std::string& targetScreen, const LoadingScreenParams& params = {});
  /// Shows it without going anywhere, until it is hidden.
  void showLoadingScreen(const LoadingScreenParams& params = {});
  /// Takes it away, together with the change of scene that it was shown for.
  void hideLoadingScreen();

 protected:
  ~LoadingScreen() override;

 private:
  void enterTarget();

  Ref<Group> group;
  Ref<Transition> growing, moving;
  std::string target;  ///< empty when the bar leads nowhere
  Value targetParams;
};

/// The picture that the system shows while the program starts; nothing when there is none for this screen. A phone may
/// also take what was made for others.
Ref<Image> launchImage(bool fromAnyPhone = false);

inline constexpr Handle<LoadingScreen> QVLoadingScreen{"qvenginelibrary.QVLoadingScreen"};
