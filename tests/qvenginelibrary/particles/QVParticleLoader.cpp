#include "QVParticleLoader.h"

#include "LibraryModules.h"
#include "PictureComparison.h"
#include "Stored.h"

namespace {

/// Emits for two seconds; the last particles live for two more.
constexpr char kSmoke[] = R"({"configName": "smoke", "textureFileName": "Default.png", "duration": 2,
  "particleLifespan": 1.5, "particleLifespanVariance": 0.5, "emissionRate": 100,
  "startColorRed": 0, "startColorGreen": 0, "startColorBlue": 0, "startSize": 400})";

struct ParticleLoaderTest : Stored {
  ParticleLoaderTest() {
    addLibraryModules();
    put("smoke.json", kSmoke);
  }
  Ref<LoadedEmitter> load(ParticleLoader::Params params = {}) {
    if (params.filePath == kDefaultFileName) params.filePath = "smoke.json";
    params.baseDir = Directory::kDocuments;
    params.assetsPath = "";
    const auto emitter = app().stage.insert(QVParticleLoader->newEmitter(params));
    emitter->x = 160;
    emitter->y = 240;
    emitter->addListener("emitter", [this](EmitterEvent& event) { told += event.phase + " "; });
    return emitter;
  }
  std::string told;
};

TEST_F(ParticleLoaderTest, TellsWhenItStopsAndWhenAllIsGone) {
  const auto emitter = load();
  emitter->start();
  advance(1000);
  EXPECT_GT(emitter->numParticles(), 90U);
  emitter->start();  // it does already
  advance(900);
  EXPECT_EQ(told, "");
  advance(200);
  EXPECT_EQ(told, "stopped ");
  EXPECT_FALSE(emitter->isEmitting());
  advance(1800);
  EXPECT_EQ(told, "stopped ");
  advance(200);
  EXPECT_EQ(told, "stopped ended ");
  EXPECT_EQ(emitter->numParticles(), 0U);
  emitter->start();
  advance(500);
  EXPECT_GT(emitter->numParticles(), 40U);
}

TEST_F(ParticleLoaderTest, APauseHoldsEverything) {
  const auto emitter = load();
  emitter->start();
  advance(1500);
  emitter->pause();
  const std::size_t particles = emitter->numParticles();
  advance(5000);
  EXPECT_EQ(emitter->numParticles(), particles);
  emitter->resume();
  advance(400);
  EXPECT_EQ(told, "");
  advance(200);
  EXPECT_EQ(told, "stopped ");
  emitter->pause();
  advance(5000);
  emitter->resume();
  EXPECT_FALSE(emitter->isEmitting());
  advance(2000);
  EXPECT_EQ(told, "stopped ended ");
}

TEST_F(ParticleLoaderTest, StoppedByHandItEndsALifeLater) {
  const auto emitter = load();
  emitter->addOnCompleteToEmmiter({.callback = [this] { told += "called "; }});
  emitter->start();
  advance(500);
  emitter->stop();
  advance(1000);
  emitter->start();  // what was to end goes on
  advance(1500);
  EXPECT_EQ(told, "stopped ");
  emitter->stop();
  emitter->stop();
  EXPECT_EQ(told, "stopped stopped ");
  advance(1900);
  EXPECT_FALSE(emitter->isDestroyed());
  advance(200);
  EXPECT_EQ(told, "stopped stopped ended called ");
  EXPECT_TRUE(emitter->isDestroyed());
}

TEST_F(ParticleLoaderTest, ShowsThePictureInTheGivenColours) {
  const auto emitter = load({.startColor = {1, 0}, .finishColor = {1, 0, 0}});
  emitter->start();
  advance(200);
  EXPECT_LT(colourAt(160, 240).b, 0.1);
  EXPECT_GT(colourAt(160, 240).r, 0.2);
  EXPECT_EQ(emitter->label(), "smoke");
}

TEST_F(ParticleLoaderTest, DamagedFilesEmitNothingAndEnd) {
  put("text.json", "no document");
  put("wild.json", R"({"textureFileName": "Default.png", "duration": "long", "emissionRate": 1e300})");
  put("endless.json", R"({"textureFileName": "Default.png", "duration": -1, "emissionRate": 1e300,
                          "particleLifespan": 1e300, "startSize": 1e300})");
  for (const char* file : {"missing.json", "text.json", "wild.json"}) {
    const auto emitter = load({.filePath = file});
    emitter->addOnCompleteToEmmiter();
    emitter->start();
    advance(100);
    EXPECT_TRUE(emitter->isDestroyed()) << file;
  }
  const auto emitter = load({.filePath = "endless.json"});
  emitter->start();
  advance(100);
  app().draw();
  EXPECT_LE(emitter->numParticles(), 5000U);
}

}  // namespace
