/*
 * Checks the life of a download from gate to queue to active list, and the limits on the values
 * behind its priority. `NamesOf` turns a list into one string, so a single comparison covers both
 * contents and order.
 */
#include "assets/download_priority_queue.h"

#include <gtest/gtest.h>

#include "assets/asset_manifest.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

using Item = DownloadPriorityQueue::Item;

std::string NamesOf(const auto& items) {
  std::string names;
  for (const Item& item : items) names += item->AssetName + " ";
  return names;
}

TEST(DownloadPriorityQueue, HoldsGatedItemsBackUntilTheyAreEnqueued) {
  TestApplication application;
  DownloadPriorityQueue queue;
  const Item map = queue.Gate("map", ContentType::LevelMap);
  EXPECT_EQ(queue.Gate("map", ContentType::LevelMap), nullptr);
  EXPECT_NE(queue.Gate("map", ContentType::Script), nullptr) << "each type has its own names";
  map->Url = "u";
  queue.AddGatedUrl("u");
  // Owned by `map`, and so found with it by `GetAll` below, but released separately.
  const Item rocks = queue.Gate("rocks", ContentType::LevelMap, map);
  EXPECT_TRUE(queue.IsGated("u"));

  EXPECT_EQ(queue.Enqueue("map", ContentType::LevelMap), map);
  EXPECT_EQ(queue.Enqueue("map", ContentType::LevelMap), nullptr);
  EXPECT_FALSE(queue.IsGated("u"));
  EXPECT_TRUE(queue.IsQueued("u"));
  // `map` has left the gate by now, so only `rocks` is added.
  queue.EnqueueFromGate({map, rocks});
  EXPECT_EQ(NamesOf(queue.GetQueuedItems()), "map rocks ");
  EXPECT_EQ(NamesOf(queue.GetAll("map", ContentType::LevelMap)), "map rocks ");
  EXPECT_EQ(queue.Enqueue("", ContentType::Audio), nullptr);
}

TEST(DownloadPriorityQueue, SortsByPriorityAndForgetsFinishedDownloads) {
  DownloadPriorityQueue queue;
  const auto shared = std::make_shared<ManifestEntry>();
  for (const auto& [name, bias] : {std::pair("a", 1), {"b", 5}, {"c", 3}, {"d", 5}}) {
    queue.Enqueue(name, ContentType::Audio)->PriorityBias = bias;
  }
  // The pointer to the field serves as the function, so each priority equals the bias.
  queue.UpdatePriorities(&AssetQueueInfo::PriorityBias);
  queue.SortByPriorities();
  // "b" and "d" both have 5 and stay in the order in which they were added.
  EXPECT_EQ(NamesOf(queue.GetQueuedItems()), "b d c a ");
  queue.ActiveItems.push_back(queue.Dequeue());
  EXPECT_EQ(queue.Get("b", ContentType::Audio), nullptr);
  queue.Get("a", ContentType::Audio)->Entry = shared;
  queue.Get("d", ContentType::Audio)->Entry = shared;
  queue.RemoveAllQueuedOccurrences(shared.get());
  queue.MoveAllActiveItemsToQueue();
  // "a" and "d" went with the shared entry. "b" was active by then and returns ahead of "c".
  EXPECT_EQ(NamesOf(queue.GetQueuedItems()), "b c ");
}

TEST(DownloadPriorityQueue, KeepsAnItemOfASharedBundleForEachOwner) {
  DownloadPriorityQueue queue;
  const auto type = ContentType::LevelAsset;
  const Item x = queue.Gate("x", type);
  const Item y = queue.Gate("y", type);
  const Item of_x = queue.Enqueue("rocks", type, x);
  const Item of_y = queue.Enqueue("rocks", type, y);
  // The item itself comes first, then what it owns; the "rocks" of `y` is left out.
  EXPECT_EQ(queue.GetAll("x", type), (DownloadPriorityQueue::Items{x, of_x}));
  EXPECT_EQ(queue.GetAll(queue.GetQueuedItems(), "y", ContentType::Unspecified).at(0), of_y);
  EXPECT_EQ(queue.Dequeue(), of_x);
  EXPECT_EQ(queue.Dequeue(), of_y);
  EXPECT_EQ(queue.Get("rocks", type, y), nullptr);
  EXPECT_EQ(queue.Get("rocks", type), of_y) << "so that it is not asked for again on its own";
}

TEST(QueueInfoUtils, ClampsInterestAndLikelihood) {
  const DownloadPriorityQueue::Items items = {std::make_shared<AssetQueueInfo>()};
  QueueInfoUtils::SetInterest(items, 5);
  // A plain 32-bit sum of 5 and this number would overflow; the result has to stop at 9.
  QueueInfoUtils::AdjustInterest(items, std::numeric_limits<int32_t>::max());
  QueueInfoUtils::AdjustInteractionLikelihood(items, -1);
  // Unlike the two values above, the bias may be negative.
  QueueInfoUtils::AdjustBias(items, -20);
  EXPECT_EQ(items[0]->PlayerInterest, 9);
  EXPECT_EQ(items[0]->InteractionLikelihood, 0);
  EXPECT_EQ(items[0]->PriorityBias, -20);
}

}  // namespace
}  // namespace Pellix
