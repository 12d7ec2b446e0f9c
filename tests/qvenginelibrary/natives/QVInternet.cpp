#include "QVInternet.h"

#include "Http.h"
#include "Stored.h"

namespace {

TEST_F(Stored, TheNetworkIsTriedOnce) {
  for (const bool isThere : {true, false}) {
    restart();
    addLibraryModules();
    configure("QVInternetConfig", QVInternetConfig{.probeAddress = "https://probe.test"});
    app().http.fake = [=](const HttpRequest&) { return HttpReply{.isError = !isThere}; };
    std::string called;
    const auto ask = [&](char name) {
      return QVInternet->executeIfInternet([&called, name] { called += name; },
                                           [&called, name] { called += static_cast<char>(std::toupper(name)); });
    };
    for (const char name : {'a', 'b', 'c'}) EXPECT_EQ(ask(name), std::nullopt);
    advance(20);
    EXPECT_EQ(called, isThere ? "cba" : "CBA");
    EXPECT_EQ(ask('d'), isThere);
    EXPECT_EQ(called.size(), 4u);
  }
}

}  // namespace
