#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "Audio.h"
#include "Colour.h"
#include "Group.h"
#include "ImageSheets.h"
#include "Value.h"

/// What a kind of particle looks like and how it moves, as the per-frame update reads it. Speeds and changes are those
/// of a millisecond.
struct ParticleSettings {
  // what is drawn
  std::vector<std::string> imagePath{};
  double imageWidth = 16, imageHeight = 16;
  Ref<ImageSheet> imageSheet{};
  std::vector<Key> frames{};
  std::vector<SpriteSequence> animation{};
  std::string text{}, font{};
  double fontSize = 12;
  double xReference = 0.5, yReference = 0.5;
  BlendMode blendMode = BlendMode::kNormal;
  std::array<double, 3> colorStart{255, 255, 255};
  std::optional<std::array<double, 3>> colorChange{};

  // how it moves
  double speed = 0, speedVariation = 0, speedChange = 0;
  double direction = 0, directionVariation = 0;
  double weight = 0, weightVariation = 0;
  double rotation = 0, rotationVariation = 0, rotationChange = 0;
  bool autoOrientation = false, useEmitterRotation = true;
  std::optional<bool> faceEmitter{};
  double randomMotionMode = 0;
  double randomMotionInterval = 0, randomMotionAmount = 0;
  bool bounceX = false, bounceY = false;
  double bounciness = 1;

  // how it appears and goes
  double xOffset = 0, yOffset = 0;
  double alpha = 1, alphaVariation = 0;
  double alphaMax = 1, alphaMaxVariation = 0, alphaMin = 0, alphaMinVariation = 0;
  double fadeIn = 0, fadeOut = 0, fadeOutDelay = 0;
  bool fadeLoop = false;
  double scale = 1, scaleVariation = 0, scaleIn = 0, scaleOut = 0, scaleOutDelay = 0, scaleMax = 0;
  bool scaleLoop = false;
  double emissionShape = 0;
  double emissionRadius = 0;
  std::optional<double> emissionStep{};
  double lifeTime = 1000;
  bool killOutsideScreen = true;
  Bounds drawArea{};

  Ref<Group> drawParent{};
  double fxID = 0;
  Value physicsMaterial{};
  Record physicsProperties{};
  std::vector<Ref<Sound>> sounds{};
  int soundChannel = 0, soundLoops = 0;
  std::optional<Callable> tapListener{}, touchListener{};
};

/// A kind of particle: the open set of properties that it was described by, and what follows from them.
class ParticleType : public Counted {
 public:
  /// The defaults, with the given properties over them.
  ParticleType(const std::string& name, const Record& described);

  /// Whether there is such a property. Live particles follow it.
  bool set(const std::string& property, const Value& value);
  /// Works out the settings anew.
  void prepare();
  const Value& operator[](const Key& property) const { return properties[property]; }

  const std::string name;
  ParticleSettings settings;
  double lastEmissionStep = 0;  ///< shared by all emitters of the type

 private:
  void preparePictures();

  Record properties;
};
