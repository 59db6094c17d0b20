// Breeds and tables that only say how they differ from another one.

#include "engine/base/like.h"

#include <gtest/gtest.h>

using engine::Json;

// Blue goes through shy to red: objects merge key by key, so the pink nose stays, but a list
// replaces the other whole, so only the ears are left.
TEST(Like, GivesTheWholeAndEndsInACircle) {
  const Json coats = Json::parse(R"({
    "red": { "colours": { "fur": "red", "nose": "pink" }, "slots": ["ears", "tail"] },
    "shy": { "like": "red", "slots": ["ears"] },
    "blue": { "like": "shy", "colours": { "fur": "blue" } },
    "hen": { "like": "egg", "lays": true },
    "egg": { "like": "hen", "breaks": true },
    "lost": { "like": "nobody", "slots": [] } })");
  const auto whole = [&](const char* name) {
    // An unknown name gives null, so "lost" keeps just its own fields. Hen and egg name each
    // other, and the search has to end there.
    return engine::WithLike(coats[name], [&](const std::string& other) { return coats.value(other, Json()); });
  };
  EXPECT_EQ(whole("red"), coats["red"]);
  EXPECT_EQ(whole("blue"), Json::parse(R"({ "colours": { "fur": "blue", "nose": "pink" }, "slots": ["ears"] })"));
  EXPECT_TRUE(whole("hen").contains("like")) << "readers name it as a field that nobody knows";
  EXPECT_EQ(whole("lost"), Json::parse(R"({ "slots": [] })"));
}
