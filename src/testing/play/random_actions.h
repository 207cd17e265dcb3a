#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <random>
#include <string>
#include <string_view>

#include "content/schema.h"

namespace Vantor {

/// Changes the logged-in account at random through `PlayerMetaUtils`, as screens do. The rules
/// refuse some actions, which is logged. The same seed gives the same actions.
class RandomActions {
 public:
  explicit RandomActions(uint32_t seed);

  /// Tries a random action. Returns false if no command was sent.
  bool Act();
  /// How often each kind of action was sent, by its name.
  const std::map<std::string_view, int>& GetCounts() const { return counts_; }
  /// A random number from 0 to `count` - 1.
  int32_t Draw(size_t count) { return static_cast<int32_t>(random_() % count); }

 private:
  std::string PickRow(Pellix::SheetIndex sheet);
  std::string PickCharacter();
  bool FinishMission();
  bool BuyItem();
  bool BuyBundle();
  bool UpgradeSlot();
  bool ClaimOperation();
  bool ChangeProfile();

  std::mt19937 random_;
  std::map<std::string_view, std::function<bool()>> actions_;
  std::map<std::string_view, int> counts_;
  std::map<std::string, int> bought_bundles_;
};

}  // namespace Vantor
