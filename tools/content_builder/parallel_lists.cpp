#include "parallel_lists.h"

#include <algorithm>

#include "content/schema/actions_sheets.h"
#include "content/schema/economy_sheets.h"
#include "content/schema/game_schema.h"
#include "content/schema/live_sheets.h"
#include "content/schema/world_sheets.h"
#include "platform/format.h"

namespace Vantor {

namespace {

using Pellix::Column;
using Pellix::SheetSource;

/// Not every list has to be there.
const std::vector<Column> kGroups[] = {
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

/// 0 for what is no list.
size_t GetLength(const SheetSource::Cell& cell) {
  return std::visit(
      [](const auto& value) -> size_t {
        using Value = std::decay_t<decltype(value)>;
        constexpr bool kIsList = requires { value.begin(); }
        &&!std::is_same_v<Value, std::string>;
        if constexpr (kIsList) return value.size();
        return 0;
      },
      cell);
}

void CheckGroup(const std::vector<Column>& group, const SheetSource& sheet,
                const SheetBuilder& sheets, Problems& problems) {
  const Pellix::SheetSpec& spec = GetGameSchema()[static_cast<size_t>(group[0].Sheet.Value)];
  if (sheet.Name != spec.Name) return;
  for (const std::vector<SheetSource::Cell>& row : sheet.Rows) {
    std::string lengths;
    size_t first_length = 0;
    bool differs = false;
    for (const Column& column : group) {
      const std::string_view name = spec.Columns[static_cast<size_t>(column.Position)].Name;
      const auto place = std::ranges::find(sheet.Columns, name, &SheetSource::Column::Name);
      const size_t length =
          place == sheet.Columns.end()
              ? 0
              : GetLength(row[static_cast<size_t>(place - sheet.Columns.begin())]);
      if (length == 0) continue;  // An empty list says nothing about any entry.
      if (first_length == 0) first_length = length;
      differs = differs || length != first_length;
      lengths += Pellix::Format(" {0} ({1})", name, length);
    }
    if (!differs) continue;
    const auto& uid = std::get<std::string>(row[0]);
    problems.Add(sheets.GetPlace(sheet.Name, uid),
                 Pellix::Format("the lists of {0} must have one length:{1}", uid, lengths));
  }
}

}  // namespace

void CheckParallelLists(const SheetBuilder& sheets, Problems& problems) {
  for (const SheetSource& sheet : sheets.GetSheets()) {
    for (const std::vector<Column>& group : kGroups) CheckGroup(group, sheet, sheets, problems);
  }
}

}  // namespace Vantor
