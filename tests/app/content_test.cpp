#include <gtest/gtest.h>

#include "engine/play/content_check.h"

TEST(Content, HasNoBrokenReference) { EXPECT_EQ(engine::CheckContent({.content = engine::Files::Built()}), 0) << "see the lines above"; }
