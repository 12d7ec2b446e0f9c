#include "ParticleType.h"

#include "Application.h"
#include "EnumNames.h"

namespace {

constexpr double kSmallestScale = 0.0001;

Record defaults(const std::string& name) {
  return {{"name", name},
          {"imagePath", Record()},
          {"imageWidth", 16},
          {"imageHeight", 16},
          {"fontSize", 12},
          {"textColor", Record::list({255, 255, 255})},
          {"animSequence", ""},
          {"xReference", 0.5},
          {"yReference", 0.5},
          {"velocityStart", 0},
          {"velocityVariation", 0},
          {"velocityChange", 0},
          {"directionStart", 0},
          {"directionVariation", 0},
          {"weight", 0},
          {"weightVariation", 0},
          {"rotationStart", 0},
          {"rotationVariation", 0},
          {"rotationChange", 0},
          {"autoOrientation", false},
          {"useEmitterRotation", true},
          {"randomMotionMode", 0},
          {"randomMotionInterval", 0},
          {"randomMotionAmount", 0},
          {"bounceX", false},
          {"bounceY", false},
          {"bounciness", 1},
          {"xOffset", 0},
          {"yOffset", 0},
          {"alphaStart", 1},
          {"alphaVariation", 0},
          {"alphaMax", 1},
          {"alphaMaxVariation", 0},
          {"alphaMin", 0},
          {"alphaMinVariation", 0},
          {"fadeInSpeed", 0},
          {"fadeOutSpeed", 0},
          {"fadeOutDelay", 0},
          {"scaleStart", 1},
          {"scaleVariation", 0},
          {"scaleInSpeed", 0},
          {"scaleOutSpeed", 0},
          {"scaleOutDelay", 0},
          {"scaleMax", 0},
          {"blendMode", "normal"},
          {"colorStart", Record::list({255, 255, 255})},
          {"colorChange", 0},
          {"emissionShape", 0},
          {"emissionRadius", 0},
          {"lastEmissionStep", 0},
          {"lifeTime", 1000},
          {"killOutsideScreen", true},
          {"drawArea", Record::list({0, 0, app().settings.width, app().settings.height})},
          {"fxID", 0},
          {"soundProps", Record({{"channel", 0}, {"loops", 0}})}};
}

std::array<double, 3> colourOf(const Value& value) {
  return {value[1].get(255.0), value[2].get(255.0), value[3].get(255.0)};
}

}  // namespace

ParticleType::ParticleType(const std::string& name, const Record& described) : name(name), properties(defaults(name)) {
  for (const auto& [property, value] : described.entries()) properties.set(property, value);
  lastEmissionStep = properties["lastEmissionStep"].get(0.0);
  prepare();
}

bool ParticleType::set(const std::string& property, const Value& value) {
  if (properties[property].isAbsent()) return false;
  properties.set(property, value);
  if (property == "lastEmissionStep") lastEmissionStep = value.get(0.0);
  prepare();
  return true;
}

void ParticleType::prepare() {
  if (properties["scaleStart"].get(1.0) <= 0) properties.set("scaleStart", kSmallestScale);
  if (!properties["imagePath"].isRecord()) properties.set("imagePath", Record::list({properties["imagePath"]}));

  const auto number = [this](const char* property) { return properties[property].get(0.0); };
  const auto perSecond = [&](const char* property) { return number(property) / 1000; };
  const auto holds = [this](const char* property) { return properties[property].holds(); };

  ParticleSettings s;
  const Record paths = properties["imagePath"].get(Record()), frames = properties["frames"].get(Record());
  for (const Value& path : paths.items()) s.imagePath.push_back(path.get(""));
  s.imageWidth = number("imageWidth");
  s.imageHeight = number("imageHeight");
  s.imageSheet = properties["ImageSheet"].get(Ref<ImageSheet>());
  for (const Value& frame : frames.items()) {
    s.frames.push_back(frame.isText() ? Key(frame.get("")) : Key(frame.get(0.0)));
  }
  s.animation = properties["AnimationInfo"].get(std::vector<SpriteSequence>());
  std::erase_if(s.animation, [](const SpriteSequence& sequence) { return sequence.frames.empty(); });
  s.text = properties["text"].get("");
  s.font = properties["font"].get("");
  s.fontSize = number("fontSize");
  s.xReference = number("xReference");
  s.yReference = number("yReference");
  s.blendMode = enumNamed<BlendMode>(properties["blendMode"].get("")).value_or(BlendMode::kNormal);
  s.colorStart = colourOf(properties["colorStart"]);
  if (const auto change = properties["colorChange"].as<Record>()) {
    s.colorChange = {(*change)[1].get(0.0) / 1000, (*change)[2].get(0.0) / 1000, (*change)[3].get(0.0) / 1000};
  }

  s.speed = perSecond("velocityStart");
  s.speedVariation = perSecond("velocityVariation");
  s.speedChange = perSecond("velocityChange");
  s.direction = number("directionStart");
  s.directionVariation = number("directionVariation");
  s.weight = perSecond("weight");
  s.weightVariation = perSecond("weightVariation");
  s.rotation = number("rotationStart");
  s.rotationVariation = number("rotationVariation");
  s.rotationChange = perSecond("rotationChange");
  s.autoOrientation = holds("autoOrientation");
  s.useEmitterRotation = holds("useEmitterRotation");
  s.faceEmitter = properties["faceEmitter"].as<bool>();
  s.randomMotionMode = number("randomMotionMode");
  s.randomMotionInterval = number("randomMotionInterval");
  s.randomMotionAmount = number("randomMotionAmount");
  s.bounceX = holds("bounceX");
  s.bounceY = holds("bounceY");
  s.bounciness = number("bounciness");

  s.xOffset = number("xOffset");
  s.yOffset = number("yOffset");
  s.alpha = number("alphaStart");
  s.alphaVariation = number("alphaVariation");
  s.alphaMax = number("alphaMax");
  s.alphaMaxVariation = number("alphaMaxVariation");
  s.alphaMin = number("alphaMin");
  s.alphaMinVariation = number("alphaMinVariation");
  s.fadeIn = perSecond("fadeInSpeed");
  s.fadeOut = perSecond("fadeOutSpeed");
  s.fadeOutDelay = number("fadeOutDelay");
  s.fadeLoop = holds("fadeLoop");
  s.scale = number("scaleStart");
  s.scaleVariation = number("scaleVariation");
  s.scaleIn = perSecond("scaleInSpeed");
  s.scaleOut = perSecond("scaleOutSpeed");
  s.scaleOutDelay = number("scaleOutDelay");
  s.scaleMax = number("scaleMax");
  s.scaleLoop = holds("scaleLoop");
  s.emissionShape = number("emissionShape");
  s.emissionRadius = number("emissionRadius");
  s.emissionStep = properties["emissionStep"].as<double>();
  s.lifeTime = number("lifeTime");
  s.killOutsideScreen = holds("killOutsideScreen");
  const Value& area = properties["drawArea"];
  s.drawArea = {area[1].get(0.0), area[2].get(0.0), area[3].get(0.0), area[4].get(0.0)};

  s.drawParent = properties["DrawParent"].get(Ref<Group>());
  s.fxID = number("fxID");
  s.physicsMaterial = properties["PhysicsMaterial"];
  s.physicsProperties = properties["PhysicsProperties"].get(Record());
  if (const auto one = properties["sounds"].as<Ref<Sound>>()) s.sounds = {*one};
  const Record sounds = properties["sounds"].get(Record());
  for (const Value& sound : sounds.items()) {
    if (const auto one = sound.as<Ref<Sound>>()) s.sounds.push_back(*one);
  }
  s.soundChannel = properties["soundProps"]["channel"].get(0);
  s.soundLoops = properties["soundProps"]["loops"].get(0);
  s.tapListener = properties["TapListener"].as<Callable>();
  s.touchListener = properties["TouchListener"].as<Callable>();
  settings = std::move(s);
}
