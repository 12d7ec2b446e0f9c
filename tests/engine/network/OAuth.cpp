#include "OAuth.h"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;

const OAuthKeys kKeys = {"dpf43f3p2l4k3l03", "kd94hf93k423kf44", "nnch734d00sl2jdk", "pfkkdhi9sl3r4s00"};

// The example of RFC 5849.
TEST(OAuth, SignsAsTheStandardDoes) {
  const HttpRequest request = signRequest({.url = "http://photos.example.net/photos",
                                           .keys = kKeys,
                                           .parameters = {{"size", "original"}, {"file", "vacation.jpg"}}},
                                          "chapoH", 137131202);
  EXPECT_EQ(request.url, "http://photos.example.net/photos?size=original&file=vacation.jpg");
  const std::string header = request.headers.at("Authorization");
  EXPECT_TRUE(header.starts_with("OAuth oauth_consumer_key=\"dpf43f3p2l4k3l03\", "));
  EXPECT_THAT(header, HasSubstr("oauth_signature=\"MdpQcU8iPSUjWoN%2FUDMsK2sui9I%3D\""));
}

TEST(OAuth, FormsAreEncodedAndTheProtocolStaysInTheHeader) {
  const HttpRequest request = signRequest({.url = "https://a.test/x",
                                           .method = "POST",
                                           .keys = kKeys,
                                           .parameters = {{"status", "a&b=c"}, {"oauth_callback", "game://back"}}},
                                          "n", 1);
  EXPECT_EQ(request.url + " " + request.body, "https://a.test/x status=a%26b%3Dc");
  EXPECT_THAT(request.headers.at("Authorization"), HasSubstr("oauth_callback=\"game%3A%2F%2Fback\""));
}

}  // namespace
