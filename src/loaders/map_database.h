#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "content/content_database.h"
#include "core/collections/text_map.h"
#include "core/vantor.h"
#include "platform/math/vector.h"

namespace Vantor {

/// An object on a map: art, or a dynamic object, which may have a script or take damage.
struct LevelObject {
  std::string_view Uid;
  std::string_view Name;
  /// For art: its asset, which is also the row of its colliders.
  std::string_view AssetName;
  /// A row of the sheet `DynamicObjects`; empty for art.
  std::string_view DynamicObjectUid;
  Vector3 Position;
  Vector3 Rotation;  // Euler angles in degrees.
  Vector3 Scale;

  bool IsDynamic() const { return !DynamicObjectUid.empty(); }
};

/// The sheets of one map. Returned texts live as long as the database.
class MapDatabase {
 public:
  /// Null, with the reason in the log, if the file cannot be read.
  static std::unique_ptr<MapDatabase> Read(Bytes file);

  const ContentDatabase& GetContent() const { return content_; }
  /// In the order of the file, without objects that have an invalid number.
  const std::vector<LevelObject>& GetLevelObjects() const { return level_objects_; }
  /// The script of a spawn point, trigger zone or waypoint set; empty if it has none.
  std::string_view FindScript(std::string_view object_id) const;

  /// If a value is NaN or infinite, returns false and logs a warning that the row is skipped.
  static bool CheckNumbers(SheetIndex sheet, const Row& row, std::span<const Vector3> values);

 private:
  MapDatabase();

  /// Maps each entry of a column of lists to the uid of the first row that has the entry.
  TextMap<std::string_view> Invert(Column column) const;
  void ReadLevelObjects();

  ContentDatabase content_;
  TextMap<std::string_view> scripts_;
  std::vector<LevelObject> level_objects_;
};

template <class Columns>
Vector3 ReadPosition(const Row& row) {
  return {row.GetFloat(Columns::PosX), row.GetFloat(Columns::PosY), row.GetFloat(Columns::PosZ)};
}

template <class Columns>
Vector3 ReadRotation(const Row& row) {
  return {row.GetFloat(Columns::RotX), row.GetFloat(Columns::RotY), row.GetFloat(Columns::RotZ)};
}

}  // namespace Vantor
