#include "QVCache.h"

#include <gtest/gtest.h>

#include "Shapes.h"

TEST(QVCacheTest, GivesTheOldestFirstAndIsBounded) {
  ObjectCaches<Rect> caches;
  const auto a = make<Rect>(0, 0, 1, 1), b = make<Rect>(0, 0, 1, 1), c = make<Rect>(0, 0, 1, 1);
  caches.addCacheForId("two", 2);
  EXPECT_TRUE(caches.addObjectToCacheId("two", a));
  EXPECT_TRUE(caches.addObjectToCacheId("two", a));
  EXPECT_TRUE(caches.addObjectToCacheId("two", b));
  EXPECT_FALSE(caches.addObjectToCacheId("two", c));
  EXPECT_EQ(caches.getObjectFromCacheId("two"), a);
  EXPECT_TRUE(caches.addObjectToCacheId("two", c));
  std::vector<Rect*> cleaned;
  caches.cleanupAllCaches([&](Rect& object) { cleaned.push_back(&object); });
  EXPECT_EQ(cleaned, (std::vector<Rect*>{b.get(), c.get()}));
  EXPECT_EQ(caches.getObjectFromCacheId("two"), nullptr);
}
