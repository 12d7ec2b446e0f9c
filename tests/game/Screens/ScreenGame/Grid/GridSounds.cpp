#include "GridSounds.h"

#include "HeardSound.h"
#include "PlayedBoard.h"
#include "QVAudioConfig.h"

namespace {

constexpr double kFrame = 1000.0 / 60;

/// A board of one colour, without music, and somebody who listens.
struct GridSoundsTest : PlayedBoard {
  GridSoundsTest() {
    takeHeard();
    GridParams params = paramsFor({});
    params.initialConfiguration = nullptr;
    begin(params, {.blocks = {1}});
    QVAudio->setEnableSfx(true);
  }

  /// To and fro over the board, from the top.
  std::vector<Cell> cells(int count) const {
    std::vector<Cell> found;
    for (int i = 0; i < count; ++i) found.push_back({i / 7 % 2 == 0 ? i % 7 + 1 : 7 - i % 7, i / 7 + 1});
    return found;
  }
};

TEST_F(GridSoundsTest, ChainsAreAsLoudAtAnyPace) {
  const double music = wholeLoudnessOf(readRecording(RESOURCES_FOLDER "/" + std::string(kBGMGame.file.path())));
  for (const double apart : {60, 100, 150, 250, 400}) {
    for (const int count : {3, 9, 25}) {
      takeHeard();
      double due = 0, now = 0;
      for (const Cell& cell : cells(count)) {
        for (; now + kFrame / 2 < due; now += kFrame) advance(kFrame);
        touch(now == 0 ? TouchPhase::kBegan : TouchPhase::kMoved, cell);
        due += apart;
      }
      ASSERT_EQ(at(cells(count).back())->state(), BlockState::kBlockStateSelected);
      advance(500);
      const double loudness = loudnessOf(takeHeard()) - music;
      EXPECT_GT(loudness, 8) << count << " links, " << apart << " ms apart";
      EXPECT_LT(loudness, 11) << count << " links, " << apart << " ms apart";
      grid->removeEventListeners();  // drops the chain
      grid->addEventListeners();
      advance(1000);
    }
  }
}

/// How often a sound goes through zero: the more, the higher it is.
int crossingsOf(const std::vector<double>& sound, std::size_t begin, std::size_t end) {
  int count = 0;
  for (std::size_t i = begin + 1; i < end; ++i) count += sound[i - 1] < 0 && sound[i] >= 0;
  return count;
}

TEST_F(GridSoundsTest, TheMovesThatAreLeftClimb) {
  grid->movesLeft = 5;
  grid->boosts.initPostWinLoop();
  advance(1000);
  takeHeard();
  advance(2000);
  const Recording heard = takeHeard();
  int last = 0;
  for (double time = 0; time < 2000; time += 400) {
    const int now = crossingsOf(heard.channels[0], heard.frameAt(time + 60), heard.frameAt(time + 160));
    EXPECT_GT(now, last) << time;
    last = now;
  }
}

}  // namespace
