#include "NativeSharing.h"

#include "Application.h"
#include "PlugIns.h"

namespace {

Value operation(const char* name) { return app().plugIns.find(NativeSharing::kPlugIn)[name]; }

Value textOrNothing(const std::string& text) { return text.empty() ? Value() : Value(text); }

}  // namespace

const char* directoryName(Directory directory) {
  switch (directory) {
    case Directory::kResource:
      return "ResourceDirectory";
    case Directory::kDocuments:
      return "DocumentsDirectory";
    case Directory::kTemporary:
      return "TemporaryDirectory";
    case Directory::kCaches:
      return "CachesDirectory";
  }
  return "";
}

Record recordOf(const SharedImage& image) {
  return {{"filename", image.filename}, {"baseDir", directoryName(image.baseDir)}};
}

bool NativeSharing::hasSocialPopup() { return operation("showSocialPopup").isCallable(); }

bool NativeSharing::showShareSheet(const SharedContent& content) {
  const auto show = operation("showShareSheet").as<Callable>();
  if (!show) return false;
  Record items;
  if (content.image) items.append(Record{{"type", "image"}, {"value", recordOf(*content.image)}});
  if (!content.message.empty()) items.append(Record{{"type", "string"}, {"value", content.message}});
  if (!content.url.empty()) items.append(Record{{"type", "url"}, {"value", content.url}});
  (*show)(Record{{"items", items}, {"permittedArrowDirections", Record::list({"up", "down"})}});
  return true;
}

bool NativeSharing::showSocialPopup(const SharedContent& content) {
  const auto show = operation("showSocialPopup").as<Callable>();
  if (!show) return false;
  Record images, hashtags;
  if (content.image) images.append(recordOf(*content.image));
  for (const std::string& tag : content.hashtags) hashtags.append(tag);
  (*show)(
      Record{{"service", content.service},
             {"message", textOrNothing(content.message)},
             {"url", textOrNothing(content.url)},
             {"image", images},
             {"hashtags", hashtags},
             {"listener", [listener = content.listener](const Value& event) { listener(event["action"].get("")); }}});
  return true;
}
