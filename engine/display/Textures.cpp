#include "Textures.h"
struct Textures::Loaded {};
Textures::Textures() = default;
Textures::~Textures() = default;
Ref<Texture> Textures::load(const std::string&, Directory) { return {}; }
Ref<Texture> Textures::fromPixels(const void*, int, int, double, double) { return {}; }
std::size_t Textures::bytesInUse() const { return 0; }
