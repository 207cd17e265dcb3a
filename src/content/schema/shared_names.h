#pragma once

#include "content/schema.h"

namespace Vantor {

// What scripts name though no sheet has a row for it, for `NameInput` and `NameOf`. The content
// builder knows them all.

constexpr Pellix::ColumnType NamedAmong(std::string_view things) {
  return {.Means = Pellix::ColumnType::Meaning::RowUid, .Refers = {things}};
}

inline constexpr Pellix::ColumnType kSprite = NamedAmong("the atlases");
/// A node of the ways on the script's map.
inline constexpr Pellix::ColumnType kMapNode = NamedAmong("the nodes of Networks");
/// An object that stands on the script's map.
inline constexpr Pellix::ColumnType kMapObject = NamedAmong("the names of LevelObjects");

}  // namespace Vantor
