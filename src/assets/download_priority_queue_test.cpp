#include "assets/download_priority_queue.h"

#include <gtest/gtest.h>

#include "testing/test_application.h"

namespace Pellix {
namespace {

using Item = DownloadPriorityQueue::Item;

std::string NamesOf(const DownloadPriorityQueue::Items& items) {
  std::string names;
  for (const Item& item : items) names += item->AssetName + " ";
  return names;
}

TEST(DownloadPriorityQueue, HoldsItemsBackUntilTheyAreWanted) {
  TestApplication application;
  DownloadPriorityQueue queue;
  const Item map = queue.Gate("map", ContentType::LevelMap);
  EXPECT_EQ(queue.Gate("map", ContentType::LevelMap), nullptr);
  EXPECT_NE(queue.Gate("map", ContentType::Script), nullptr) << "each type has its own names";
  map->Url = "u";
  const Item rocks = queue.Gate("rocks", ContentType::LevelMap, map);
  EXPECT_TRUE(queue.IsGated("u"));

  EXPECT_EQ(queue.Enqueue("map", ContentType::LevelMap), map);
  EXPECT_EQ(queue.Enqueue("map", ContentType::LevelMap), nullptr);
  EXPECT_FALSE(queue.IsGated("u"));
  EXPECT_TRUE(queue.IsQueued("u"));
  queue.EnqueueFromGate({map, rocks});
  EXPECT_EQ(NamesOf(queue.GetQueuedItems()), "map rocks ");
  EXPECT_EQ(NamesOf(queue.GetAll("map", ContentType::LevelMap)), "map rocks ");
  EXPECT_EQ(queue.Enqueue("", ContentType::Audio), nullptr);
}

TEST(DownloadPriorityQueue, GivesTheMostUrgentFirstAndForgetsDoneDownloads) {
  DownloadPriorityQueue queue;
  const auto shared = std::make_shared<ManifestEntry>();
  for (const auto& [name, priority] : {std::pair("a", 1), {"b", 5}, {"c", 3}, {"d", 5}}) {
    queue.Enqueue(name, ContentType::Audio)->Priority = priority;
  }
  queue.SortByPriorities();
  EXPECT_EQ(NamesOf(queue.GetQueuedItems()), "b d c a ");
  queue.ActiveItems.push_back(queue.Dequeue());
  EXPECT_EQ(queue.Get("b", ContentType::Audio), nullptr);
  queue.Get("a", ContentType::Audio)->Entry = shared;
  queue.Get("d", ContentType::Audio)->Entry = shared;
  queue.RemoveAllQueuedOccurrences(shared.get());
  queue.MoveAllActiveItemsToQueue();
  EXPECT_EQ(NamesOf(queue.GetQueuedItems()), "b c ");
}

}  // namespace
}  // namespace Pellix
