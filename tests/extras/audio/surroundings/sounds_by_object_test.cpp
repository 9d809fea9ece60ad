/*
 * Checks lookups in a list of object pairs, whose values can be keys as well.
 */
#include "extras/audio/surroundings/sounds_by_object.h"

#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"

using namespace game;

TEST(PairedList, FindsTheValueOfAKey) {
  Runtime runtime;
  Ref<PairedList> list = GameObject::Create("List")->AddComponent<PairedList>();
  const Ref<Object> first = GameObject::Create("First"), second = GameObject::Create("Second");
  list->Add(first, second);
  list->Add(second, first);
  EXPECT_EQ(list->Get(second), first);
  // The list itself was never added, so it serves as the unknown key; Get throws for it.
  EXPECT_FALSE(list->Contains(list));
  EXPECT_THROW(list->Get(list), KeyNotFoundError);
}
