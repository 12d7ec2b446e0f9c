#include "QVDataAuth.h"

#include "Digest.h"
#include "Json.h"
#include "QVConfiguration.h"

namespace {
// The members of an envelope, as all our apps write them.
constexpr char kContents[] = "contents";
constexpr char kHash[] = "__hash";
}  // namespace

DataAuth::DataAuth()
    : sharedKey(gameConfiguration<QVDataAuthConfig>("QVDataAuthConfig").value_or(QVDataAuthConfig()).sharedKey) {}

Record DataAuth::secureData(const Value& data, const Value& types) const {
  const Record contents{{"data", data}, {"options", types}};
  return {{kContents, contents}, {kHash, digestOf(contents)}};
}

DataAuth::Verdict DataAuth::authenticateData(const Value& envelope) const {
  const Value& contents = envelope[kContents];
  const bool isAuthentic =
      !sharedKey.empty() && contents.isRecord() && equalsInConstantTime(digestOf(contents), envelope[kHash].get(""));
  return {isAuthentic, contents["data"]};
}

std::string DataAuth::digestOf(const Value& contents) const {
  const bool isForThisDevice = contents["types"]["deviceID"].holds();
  return sha1Text(sharedKey + encodeJson(contents) + (isForThisDevice ? app().facts.deviceIdentifier : std::string()));
}
