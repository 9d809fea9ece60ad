/*
 * Covers small containers and helpers that stand on their own: a two-way map, the ids of classes,
 * a heap, settings kept per thread and the choice of a single element. Besides the normal results,
 * the tests pin down which error each misuse raises and that a refused call leaves the contents as
 * they were.
 */
#include <gtest/gtest.h>

#include <thread>

#include "extras/framework/collections/enumerable_util.h"
#include "extras/framework/collections/priority_queue.h"
#include "framework/collections/bidirectional_map.h"
#include "framework/engine/thread_settings.h"
#include "framework/entities/type_ids.h"

using namespace game;

TEST(BidirectionalMap, KeepsBothDirectionsConsistent) {
  BidirectionalMap<std::string, int> map;
  map.Add("a", 1);
  EXPECT_THROW(map.Add("b", 1), DuplicateValueException);
  EXPECT_THROW(map.Add("a", 2), DuplicateKeyException);
  EXPECT_EQ(map.size(), 1u);
  // Both key and value have to match; a belongs to 1, so nothing is removed.
  EXPECT_FALSE(map.Remove("a", 2));

  map.Add("b", 2);
  // Set, unlike Add, pushes conflicting pairs out. Before it there are a-1 and b-2; a takes 2, so
  // both the value 1 and the key b disappear.
  map.Set("a", 2);
  EXPECT_EQ(map.size(), 1u);
  EXPECT_EQ(map.GetKey(2), "a");
  EXPECT_THROW(map.Get("b"), MissingKeyException);
  EXPECT_THROW(map.GetKey(1), MissingValueException);

  map.Set(map.GetKey(2), map.Get("a"));  // references into the map itself
  EXPECT_EQ(map.Get("a"), 2);
  EXPECT_TRUE(map.Remove("a", 2));
  EXPECT_FALSE(map.ContainsValue(2));
}

TEST(TypeIdMap, GivesEachClassOneId) {
  std::int64_t next = 1;
  TypeIdMap map([&](const ClassInfo&) { return next; });
  EXPECT_EQ(map.GetId(ClassOf<int>()), 1);
  // The callback offers 1 again, which int already has. The failed attempt leaves no trace, so
  // float can get 2 later.
  EXPECT_THROW(map.GetId(ClassOf<float>()), DuplicateTypeIdException);
  next = 2;
  EXPECT_EQ(map.GetId(ClassOf<int>()), 1);
  EXPECT_EQ(map.GetId(ClassOf<float>()), 2);
  EXPECT_EQ(&map.TypeOf(2), &ClassOf<float>());
  EXPECT_THROW(map.TypeOf(3), UnknownTypeIdException);
}

TEST(PriorityQueue, ReturnsTheLeastElementFirst) {
  PriorityQueue<int> queue;
  EXPECT_FALSE(queue.Contains(0));
  for (int item : {5, 3, 8, 3, 9, 1}) queue.Add(item);
  EXPECT_EQ(queue.Peek(), 1);
  std::vector<int> taken;
  while (queue.Count() > 0) taken.push_back(queue.Take());
  EXPECT_EQ(taken, (std::vector{1, 3, 3, 5, 8, 9}));
  EXPECT_THROW(queue.Take(), EmptyHeapException);
  EXPECT_THROW(queue.Peek(), EmptyHeapException);
}

TEST(PriorityQueue, CannotChangeDuringAnIteration) {
  PriorityQueue<int> queue;
  for (int item : {4, 9, 1}) queue.Add(item);
  std::vector<int> walked;
  for (int item : queue) walked.push_back(item);
  // Iteration follows the heap's array, not the sorted order. After 4 and 9, the 1 is put last and
  // swaps with its parent 4, which gives 1, 9, 4.
  EXPECT_EQ(walked, (std::vector{1, 9, 4}));
  std::vector<int> copy(4, 7);
  queue.CopyTo(copy, 1);
  EXPECT_EQ(copy, (std::vector{7, 1, 9, 4}));
  // Three elements from index 2 on would need five places, and there are four.
  EXPECT_THROW(queue.CopyTo(copy, 2), IndexError);
  EXPECT_THROW(
      {
        for (int item : queue) queue.Add(item);
      },
      CollectionModifiedException);
  PriorityQueue<int> empty;
  EXPECT_THROW(*empty.begin(), EnumerationStateException);
}

TEST(ThreadSettings, BelongToOneThread) {
  struct Key {};
  // A thread of its own starts without settings, and what it begins stays invisible to the test's
  // thread.
  std::thread([] {
    EXPECT_FALSE(ThreadSettings::HasCurrent());
    ThreadSettings::Begin();
    ThreadSettings::Add(ClassOf<Key>(), Boxed(1));
    EXPECT_THROW(ThreadSettings::Add(ClassOf<Key>(), Boxed(2)), DuplicateKeyError);
    EXPECT_TRUE(ThreadSettings::Contains(ClassOf<Key>()));
    // A second Begin starts over with empty settings.
    ThreadSettings::Begin();
    EXPECT_FALSE(ThreadSettings::Contains(ClassOf<Key>()));
  }).join();
  EXPECT_FALSE(ThreadSettings::HasCurrent());
  EXPECT_THROW(ThreadSettings::Get(ClassOf<Key>()), InvalidOperationError);
}

TEST(EnumerableUtil, SingleReturnsTheOnlyElement) {
  EXPECT_EQ(EnumerableUtil::Single(std::set{7}), 7);
  EXPECT_THROW(EnumerableUtil::Single(std::vector{1, 2}), InvalidOperationError);
  EXPECT_THROW(EnumerableUtil::Single(std::vector<int>()), InvalidOperationError);
}
