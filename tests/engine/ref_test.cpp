/*
 * A Ref reads as none once its target's lifetime ends, and dereferencing it then throws NoneError.
 */
#include <gtest/gtest.h>

#include "engine/engine.h"

using namespace engine;

TEST(Ref, ReadsAsNoneOnceItsTargetHasEnded) {
  struct Thing : Tracked {};
  Ref<Thing> ref;
  {
    Thing thing;
    ref = &thing;
    const Ref<Thing> copy = ref;
    EXPECT_EQ(copy.get(), &thing);
  }
  EXPECT_FALSE(ref);
  EXPECT_THROW(*ref, NoneError);
}
