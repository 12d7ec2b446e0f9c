#include "TestApplication.h"

#include <cstdlib>
#include <filesystem>

namespace {

Ref<Window> sharedWindow() {
  static const Ref<Window> window = make<Window>("tests", 320, 480, false);
  return window;
}

}  // namespace

TestApplication::Folder::Folder() {
  path = std::filesystem::temp_directory_path() / "zizivud-test-XXXXXX";
  if (!mkdtemp(path.data())) throw Error("no temporary folder for the test");
}
TestApplication::Folder::~Folder() {
  std::error_code ignored;
  std::filesystem::remove_all(path, ignored);
}

ApplicationSettings TestApplication::testSettings() const {
  ApplicationSettings settings;
  settings.isFake = true;
  settings.documentsFolder = folder.path;
  settings.resourceFolder = RESOURCES_FOLDER;
  settings.facts = SystemFacts{.platformName = "Desktop", .model = "Desktop", .systemVersion = "1.0"};
  return settings;
}

void TestApplication::restart() { restart(testSettings()); }

void TestApplication::restart(ApplicationSettings settings) {
  application.reset();
  documents = folder.path;
  const Ref<Window> window = sharedWindow();
  window->resize(static_cast<int>(settings.facts->windowWidth.value_or(settings.width)),
                 static_cast<int>(settings.facts->windowHeight.value_or(settings.height)));
  application = std::make_unique<Application>(std::move(settings), window);
  application->console.sink = [this](std::string_view text) { printed += text; };
}

void TestApplication::advance(double milliseconds, double frame) { application->advance(milliseconds, frame); }
