#include "QVAsyncData.h"

#include <gmock/gmock.h>

#include "Json.h"
#include "QVNotification.h"
#include "Stored.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct QVAsyncDataTest : Stored {
  QVAsyncDataTest() {
    start("simulator");
    listenTo("score");
    listenTo("friends");
  }
  void listenTo(const char* signal) {
    QVNotification->register_(Signal(std::string(signal)), [this](const Value& value, const std::string& key) {
      heard.push_back(key + " " + (value.isRecord() ? "record" : value.toText()));
    });
  }
  std::vector<std::string> take() { return std::exchange(heard, {}); }
  std::vector<std::string> heard;
};

TEST_F(QVAsyncDataTest, AnnouncesWhatChanges) {
  const auto data = make<QVAsyncData>();
  data->writeLocalData("score", 5);
  data->writeLocalData("score", 5);
  EXPECT_THAT(take(), ElementsAre("score 5"));

  const Record list{{"ann", 1}};
  data->writeLocalData("friends", list);
  data->writeLocalData("friends", list);  // it was changed in place
  EXPECT_THAT(take(), ElementsAre("friends record", "friends record"));
  EXPECT_EQ(data->getLocalData("friends").as<Record>(), list);
  data->getLocalData()->set("score", 6);
  EXPECT_EQ(data->getLocalData("score"), Value(5));

  data->clearLocalData();
  EXPECT_THAT(take(), ElementsAre("friends nil", "score nil"));
}

TEST_F(QVAsyncDataTest, PathsOfItsOwn) {
  const auto data = make<QVAsyncData>({.dataNotifications = {{"list", {"changed"}}},
                                       .notificationsPrefix = {"friends"},
                                       .shouldNotifyNils = false,
                                       .staticFields = true});
  data->writeLocalData("list", 1);
  data->writeLocalData("secret", 2);
  EXPECT_THAT(take(), ElementsAre("list 1"));
  data->clearLocalData();
  EXPECT_THAT(take(), IsEmpty());
}

TEST_F(QVAsyncDataTest, SleepsInAFile) {
  const QVAsyncData::Params params{.filename = "friends.json", .shouldNotifyNils = false};
  const auto data = make<QVAsyncData>(params);
  data->writeLocalData("score", 5);
  data->hibernateData();
  EXPECT_TRUE(data->getLocalData("score").isAbsent());
  EXPECT_EQ(QVAsyncData::peekDataFile("friends.json")["score"], Value(5));
  EXPECT_TRUE(QVAsyncData::peekDataFile("none.json").isEmpty());

  start("simulator");
  listenTo("score");
  take();
  const auto later = make<QVAsyncData>(params);
  later->restoreLocalData();
  EXPECT_THAT(take(), ElementsAre("score 5"));
}

TEST_F(QVAsyncDataTest, WhoHearsOfAValueMayPutAllToSleep) {
  const auto data = make<QVAsyncData>({.shouldNotifyNils = false});
  for (const char* key : {"friends", "score"}) data->writeLocalData(key, 5);
  data->hibernateData();
  QVNotification->register_("friends", [&] { data->hibernateData(); });
  data->restoreLocalData();
  EXPECT_EQ(encodeJson(QVAsyncData::peekDataFile()), R"({"friends":5,"score":5})");
  EXPECT_TRUE(data->getLocalData("score").isAbsent());
  data->writeLocalDataAndSave("friends", 6);
  EXPECT_EQ(encodeJson(QVAsyncData::peekDataFile()), R"({"friends":6})");
}

TEST_F(QVAsyncDataTest, AListenersErrorCostsNoData) {
  QVNotification->register_("broken", [] { throw Error("no luck"); });
  const auto data = make<QVAsyncData>();
  data->writeLocalDataAndSave("broken", 1);
  data->writeLocalDataAndSave("score", 5);
  data->restoreLocalData();
  data->hibernateData();
  EXPECT_EQ(QVAsyncData::peekDataFile()["broken"], Value(1));
  EXPECT_EQ(QVAsyncData::peekDataFile()["score"], Value(5));
}

TEST_F(QVAsyncDataTest, CanEndWithAValue) {
  const QVAsyncData::Params params{.dataNotifications = {{"last", {"last"}}, {"score", {"score"}}}};
  Ref<QVAsyncData> data;
  QVNotification->register_("last", [&] { data = nullptr; });
  data = make<QVAsyncData>(params);
  data->writeLocalDataAndSave("last", 1);
  EXPECT_EQ(QVAsyncData::peekDataFile()["last"], Value(1));
  data = make<QVAsyncData>(params);
  data->restoreLocalData();
  data = make<QVAsyncData>(params);
  data->clearLocalDataAndSave();
  EXPECT_TRUE(QVAsyncData::peekDataFile().isEmpty());
}

TEST_F(QVAsyncDataTest, KeepsAllValuesWhenOneIsStoredWhileItWakes) {
  const auto data = make<QVAsyncData>();
  for (const char* key : {"friends", "score"}) data->writeLocalData(key, 5);
  data->hibernateData();
  QVNotification->register_("score", [&](const Value& value) {
    if (value.isAbsent()) data->writeLocalDataAndSave("score", 0);
  });
  data->restoreLocalData();
  start("simulator");  // it was killed
  EXPECT_EQ(encodeJson(QVAsyncData::peekDataFile()), R"({"friends":5,"score":5})");
}

}  // namespace
