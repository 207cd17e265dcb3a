#include "parallel_lists.h"

#include "content/schema/actions_sheets.h"
#include "content/schema/economy_sheets.h"
#include "content/schema/live_sheets.h"
#include "content/schema/map_sheets.h"
#include "content/schema/shape_sheets.h"
#include "content/schema/world_sheets.h"
#include "platform/format.h"

namespace Vantor {

namespace {

const ParallelLists kPatchLists[] = {
    {ActionTimelineColumnId::Actions, ActionTimelineColumnId::Times},
    {EnvironmentObjectMappingColumnId::AssetName, EnvironmentObjectMappingColumnId::MapAssetName},
    {EventMilestoneColumnId::ItemCounts, EventMilestoneColumnId::ItemUids},
    {EventRewardsColumnId::ItemCounts, EventRewardsColumnId::ItemUids},
    {ItemContainersColumnId::ItemQuantity, ItemContainersColumnId::Items},
    {LootListsColumnId::Item, LootListsColumnId::Quantity, LootListsColumnId::Weight},
    {OperationsPersistentColumnId::RewardAmounts, OperationsPersistentColumnId::RewardItems,
     OperationsPersistentColumnId::TaskAmounts},
    {StoresColumnId::StoreContent,      StoresColumnId::StoreDescription,
     StoresColumnId::AssetName,         StoresColumnId::StoreQuantity,
     StoresColumnId::StoreStock,        StoresColumnId::BonusContent,
     StoresColumnId::BonusQuantity,     StoresColumnId::StoreFlag,
     StoresColumnId::StoreCurrency,     StoresColumnId::StorePrice,
     StoresColumnId::RestockPrice,      StoresColumnId::SalePrice,
     StoresColumnId::SaleStart,         StoresColumnId::SaleEnd,
     StoresColumnId::LimitedTimeStart,  StoresColumnId::LimitedTimeEnd,
     StoresColumnId::StorePackQuantity, StoresColumnId::StorePackPrice,
     StoresColumnId::PvpSpendMod,       StoresColumnId::UiCardTag,
     StoresColumnId::UiVfxName},
};

const ParallelLists kShapeLists[] = {
    {CollidersColumnId::Name, CollidersColumnId::Type, CollidersColumnId::CenterX,
     CollidersColumnId::CenterY, CollidersColumnId::CenterZ, CollidersColumnId::RotationX,
     CollidersColumnId::RotationY, CollidersColumnId::RotationZ, CollidersColumnId::SizeX,
     CollidersColumnId::SizeY, CollidersColumnId::SizeZ},
};

const ParallelLists kMapLists[] = {
    {TriggerZoneColumnId::PosX, TriggerZoneColumnId::PosY, TriggerZoneColumnId::PosZ},
    {CamBoundColumnId::PosX, CamBoundColumnId::PosY, CamBoundColumnId::PosZ},
    {WaypointColumnId::WaypointUids, WaypointColumnId::PosX, WaypointColumnId::PosY,
     WaypointColumnId::PosZ},
    {NetworkColumnId::NodeUids, NetworkColumnId::NodeTypes, NetworkColumnId::PosX,
     NetworkColumnId::PosY, NetworkColumnId::PosZ, NetworkColumnId::Rotation},
    {NetworkColumnId::LinkNames, NetworkColumnId::LinkTypes, NetworkColumnId::LinkOrigins,
     NetworkColumnId::LinkDestinations},
};

}  // namespace

std::span<const ParallelLists> GetPatchLists() { return kPatchLists; }
std::span<const ParallelLists> GetShapeLists() { return kShapeLists; }
std::span<const ParallelLists> GetMapLists() { return kMapLists; }

void CheckLengths(const SheetBuilder& sheets, std::span<const ParallelLists> groups,
                  Problems& problems) {
  for (const ParallelLists& lists : groups) {
    for (const std::string& uid : sheets.GetUids(lists[0].Sheet)) {
      std::string lengths;
      std::set<size_t> different;
      for (const Pellix::Column& list : lists) {
        const size_t length = sheets.GetLength(uid, list);
        if (length == 0) continue;
        different.insert(length);
        lengths += Pellix::Format(" {0} ({1})", sheets.GetName(list), length);
      }
      if (different.size() < 2) continue;
      problems.Add(sheets.GetPlace(uid, lists[0].Sheet),
                   Pellix::Format("the lists of {0} must have one length:{1}", uid, lengths));
    }
  }
}

}  // namespace Vantor
