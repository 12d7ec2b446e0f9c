/*
 * Builds two gallery pages: creatures that live through pause, resume, restart and game over, and
 * a button drawn as an animated figure. The buttons of the first page know nothing of the
 * creatures: they send notifications through QVNotification, and the creatures do their part in
 * the hooks they override from QVEntity. The second page describes its figure as one animation for
 * each state of the button.
 */
#include "ButtonSkeleton.h"
#include "GameNotifications.h"
#include "Pages.h"
#include "QVEntity.h"
#include "QVStyle.h"
#include "QVTransitionImproved.h"
#include "Sheets.h"

// --- entities of a level --------------------------------------------------------------------------------------------

namespace {

/// Turns, and counts the seconds of its life.
class Creature : public Group, public QVEntity {
 public:
  Creature(const std::string& name, double atX, double atY)
      : face(insert(QVStyle->newImage({.name = name, .imageSheet = kBlocksSheet}))) {
    x = atX;
    y = atY;
    // Stands last because onInit writes to face and seconds, which must exist by then.
    init();
  }

 protected:
  void onInit() override {
    // Undoes what an earlier life left behind, such as the half-faded alpha of onPause.
    face->rotation = 0;
    face->alpha = 1;
    seconds->setText("0");
    startTransition("turn", QVTransitionImproved->to(*face, {.rotation = 360, .time = 3000, .loopCount = kForever}));
    startTimer(
        "count", 1000, [this] { seconds->setText(std::to_string(++count)); }, 0);
  }
  void onPause() override { face->alpha = 0.5; }
  void onResume() override { face->alpha = 1; }
  void onFinish() override {
    // onInit resets just the text, so the number goes back to zero here.
    count = 0;
    seconds->setText("end");
  }
  void onDestroy() override { finish(); }

 private:
  const Ref<Image> face;
  const Ref<TextObject> seconds = insert(QVStyle->newText("settingsOptions", {.label = "", .y = 50}));
  int count = 0;
};

}  // namespace

Ref<LivingGroup> entitiesPage() {
  auto page = make<LivingGroup>();
  page->insert(make<Creature>("red_02", centerX - 90, 150));
  page->insert(make<Creature>("aqua_02", centerX, 150));
  page->insert(make<Creature>("purple_02", centerX + 90, 150));
  page->insert(galleryButton("Pause", centerX - 65, 300, [] { QVNotification->notify(kPauseNotification); }));
  page->insert(galleryButton("Resume", centerX + 65, 300, [] { QVNotification->notify(kResumeNotification); }));
  page->insert(galleryButton("Restart", centerX - 65, 350, [] { QVNotification->notify(kRestartNotification); }));
  page->insert(
      galleryButton("Game over", centerX + 65, 350, [] { QVNotification->notify(kGameOverNotification, {}); }));
  return page;
}

// --- a button that is alive -----------------------------------------------------------------------------------------

Ref<LivingGroup> figureButtonPage() {
  // The frames join up: pressing ends on blue_02, where pressed starts; pressed ends on blue_01,
  // where releasing starts; releasing ends on blue_00, where released starts. Change one list and
  // its neighbours must follow, or the figure jumps.
  const QVSkeleton::Params figure{
      .imageSheet = kBlocksSheet,
      .animations = {{.name = "released", .frames = {"blue_00", "blue_00", "blue_00", "blue_01"}, .time = 1600},
                     {.name = "pressing", .frames = {"blue_01", "blue_02"}, .time = 200},
                     {.name = "pressed", .frames = {"blue_02", "blue_01"}, .time = 300},
                     {.name = "releasing", .frames = {"blue_01", "blue_00"}, .time = 400}}};
  auto page = make<LivingGroup>();
  auto button = page->insert(make<ButtonSkeleton>(
      {.x = centerX,
       .y = 200,
       .skeleton = figure,
       .action = {.onPress = [] { tell("It wakes up"); }, .onReleaseInBounds = [] { tell("Pressed"); }}}));
  button->xScale = button->yScale = 2.5;
  return page;
}
