#include "Sprite.h"
Sprite::Sprite(Ref<ImageSheet> s, std::vector<SpriteSequence> q) : sheet(std::move(s)), sequences(std::move(q)) {}
Sprite::~Sprite() = default;
void Sprite::play() {}
void Sprite::pause() {}
void Sprite::setSequence(const std::string&) {}
void Sprite::setFrame(int) {}
double Sprite::width() const { return 0; }
double Sprite::height() const { return 0; }
void Sprite::setWidth(double) {}
void Sprite::setHeight(double) {}
std::string Sprite::label() const { return {}; }
Bounds Sprite::localBounds() const { return {}; }
void Sprite::draw(Canvas&, const Transform&, double) {}
void Sprite::update(double) {}
