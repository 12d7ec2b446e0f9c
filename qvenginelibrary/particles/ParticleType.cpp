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

constexpr double kPerSecond = 1000;  // milliseconds

/// How the numbers among the properties are called, and how many of their units make one of a setting.
constexpr struct {
  const char* property;
  double ParticleSettings::*setting;
  double units = 1;
} kNumbers[] = {
    {"imageWidth", &ParticleSettings::imageWidth},
    {"imageHeight", &ParticleSettings::imageHeight},
    {"fontSize", &ParticleSettings::fontSize},
    {"xReference", &ParticleSettings::xReference},
    {"yReference", &ParticleSettings::yReference},
    {"velocityStart", &ParticleSettings::speed, kPerSecond},
    {"velocityVariation", &ParticleSettings::speedVariation, kPerSecond},
    {"velocityChange", &ParticleSettings::speedChange, kPerSecond},
    {"directionStart", &ParticleSettings::direction},
    {"directionVariation", &ParticleSettings::directionVariation},
    {"weight", &ParticleSettings::weight, kPerSecond},
    {"weightVariation", &ParticleSettings::weightVariation, kPerSecond},
    {"rotationStart", &ParticleSettings::rotation},
    {"rotationVariation", &ParticleSettings::rotationVariation},
    {"rotationChange", &ParticleSettings::rotationChange, kPerSecond},
    {"randomMotionMode", &ParticleSettings::randomMotionMode},
    {"randomMotionInterval", &ParticleSettings::randomMotionInterval},
    {"randomMotionAmount", &ParticleSettings::randomMotionAmount},
    {"bounciness", &ParticleSettings::bounciness},
    {"xOffset", &ParticleSettings::xOffset},
    {"yOffset", &ParticleSettings::yOffset},
    {"alphaStart", &ParticleSettings::alpha},
    {"alphaVariation", &ParticleSettings::alphaVariation},
    {"alphaMax", &ParticleSettings::alphaMax},
    {"alphaMaxVariation", &ParticleSettings::alphaMaxVariation},
    {"alphaMin", &ParticleSettings::alphaMin},
    {"alphaMinVariation", &ParticleSettings::alphaMinVariation},
    {"fadeInSpeed", &ParticleSettings::fadeIn, kPerSecond},
    {"fadeOutSpeed", &ParticleSettings::fadeOut, kPerSecond},
    {"fadeOutDelay", &ParticleSettings::fadeOutDelay},
    {"scaleStart", &ParticleSettings::scale},
    {"scaleVariation", &ParticleSettings::scaleVariation},
    {"scaleInSpeed", &ParticleSettings::scaleIn, kPerSecond},
    {"scaleOutSpeed", &ParticleSettings::scaleOut, kPerSecond},
    {"scaleOutDelay", &ParticleSettings::scaleOutDelay},
    {"scaleMax", &ParticleSettings::scaleMax},
    {"emissionShape", &ParticleSettings::emissionShape},
    {"emissionRadius", &ParticleSettings::emissionRadius},
    {"lifeTime", &ParticleSettings::lifeTime},
    {"fxID", &ParticleSettings::fxID},
};

constexpr struct {
  const char* property;
  bool ParticleSettings::*setting;
} kFlags[] = {
    {"autoOrientation", &ParticleSettings::autoOrientation},
    {"useEmitterRotation", &ParticleSettings::useEmitterRotation},
    {"bounceX", &ParticleSettings::bounceX},
    {"bounceY", &ParticleSettings::bounceY},
    {"fadeLoop", &ParticleSettings::fadeLoop},
    {"scaleLoop", &ParticleSettings::scaleLoop},
    {"killOutsideScreen", &ParticleSettings::killOutsideScreen},
};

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
  settings = {};
  for (const auto& [property, setting, units] : kNumbers) settings.*setting = properties[property].get(0.0) / units;
  for (const auto& [property, setting] : kFlags) settings.*setting = properties[property].holds();
  preparePictures();
  settings.faceEmitter = properties["faceEmitter"].as<bool>();
  settings.emissionStep = properties["emissionStep"].as<double>();
  const Value& area = properties["drawArea"];
  settings.drawArea = {area[1].get(0.0), area[2].get(0.0), area[3].get(0.0), area[4].get(0.0)};
  settings.drawParent = properties["DrawParent"].get(Ref<Group>());
  settings.physicsMaterial = properties["PhysicsMaterial"];
  settings.physicsProperties = properties["PhysicsProperties"].get(Record());
  settings.tapListener = properties["TapListener"].as<Callable>();
  settings.touchListener = properties["TouchListener"].as<Callable>();

  if (const auto one = properties["sounds"].as<Ref<Sound>>()) settings.sounds = {*one};
  const Record sounds = properties["sounds"].get(Record());
  for (const Value& sound : sounds.items()) {
    if (const auto one = sound.as<Ref<Sound>>()) settings.sounds.push_back(*one);
  }
  settings.soundChannel = properties["soundProps"]["channel"].get(0);
  settings.soundLoops = properties["soundProps"]["loops"].get(0);
}

void ParticleType::preparePictures() {
  const Record paths = properties["imagePath"].get(Record()), frames = properties["frames"].get(Record());
  for (const Value& path : paths.items()) settings.imagePath.push_back(path.get(""));
  for (const Value& frame : frames.items()) {
    settings.frames.push_back(frame.isText() ? Key(frame.get("")) : Key(frame.get(0.0)));
  }
  settings.imageSheet = properties["ImageSheet"].get(Ref<ImageSheet>());
  settings.animation = properties["AnimationInfo"].get(std::vector<SpriteSequence>());
  std::erase_if(settings.animation, [](const SpriteSequence& sequence) { return sequence.frames.empty(); });
  settings.text = properties["text"].get("");
  settings.font = properties["font"].get("");
  settings.blendMode = enumNamed<BlendMode>(properties["blendMode"].get("")).value_or(BlendMode::kNormal);
  settings.colorStart = colourOf(properties["colorStart"]);
  if (const auto change = properties["colorChange"].as<Record>()) {
    const auto perMillisecond = [&](int channel) { return (*change)[channel].get(0.0) / kPerSecond; };
    settings.colorChange = {perMillisecond(1), perMillisecond(2), perMillisecond(3)};
  }
}
