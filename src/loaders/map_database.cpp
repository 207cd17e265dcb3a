#include "loaders/map_database.h"

#include <algorithm>
#include <array>

#include "content/schema/game_schema.h"
#include "content/schema/map_sheets.h"
#include "core/logging/debug.h"

namespace Vantor {

MapDatabase::MapDatabase() : content_(GetMapSchema()) {}

std::unique_ptr<MapDatabase> MapDatabase::Read(Bytes file) {
  std::unique_ptr<MapDatabase> map(new MapDatabase());
  if (!map->content_.ApplyPatch(std::move(file))) return nullptr;
  map->scripts_ = map->Invert(ScriptColumnId::ScriptedObjects);
  map->ReadLevelObjects();
  return map;
}

std::string_view MapDatabase::FindScript(std::string_view object_id) const {
  const auto script = scripts_.find(object_id);
  return script == scripts_.end() ? "" : script->second;
}

bool MapDatabase::CheckNumbers(SheetIndex sheet, const Row& row, std::span<const Vector3> values) {
  if (std::ranges::all_of(values, [](const Vector3& value) { return IsFinite(value); })) {
    return true;
  }
  Debug::LogWarningFormat("{0} {1} is left out: one of its values is no number",
                          GetMapSchema()[static_cast<size_t>(sheet.Value)].Name, row.GetUid());
  return false;
}

TextMap<std::string_view> MapDatabase::Invert(Column column) const {
  TextMap<std::string_view> uids;
  for (const Row& row : content_.GetRows(column.Sheet)) {
    for (const std::string_view entry : row.GetStringArray(column)) {
      const auto [known, is_new] = uids.emplace(entry, row.GetUid());
      if (is_new) continue;
      Debug::LogWarningFormat("{0} stays with {1}, although {2} names it too", entry, known->second,
                              row.GetUid());
    }
  }
  return uids;
}

void MapDatabase::ReadLevelObjects() {
  using Columns = MapObjectColumnId;
  const TextMap<std::string_view> types = Invert(DynamicTypesColumnId::DynamicObjects);
  for (const Row& row : content_.GetRows(MapSheetId::LevelObjects)) {
    const std::string_view name = row.GetString(Columns::Name, "");
    const auto type = types.find(name);
    const LevelObject object = {
        .Uid = row.GetUid(),
        .Name = name,
        .AssetName = row.GetString(Columns::MongoId, ""),
        .DynamicObjectUid = type == types.end() ? "" : type->second,
        .Position = ReadPosition<Columns>(row),
        .Rotation = ReadRotation<Columns>(row),
        .Scale = {row.GetFloat(Columns::ScaleX, 1), row.GetFloat(Columns::ScaleY, 1),
                  row.GetFloat(Columns::ScaleZ, 1)}};
    const std::array numbers = {object.Position, object.Rotation, object.Scale};
    if (CheckNumbers(MapSheetId::LevelObjects, row, numbers)) level_objects_.push_back(object);
  }
}

}  // namespace Vantor
