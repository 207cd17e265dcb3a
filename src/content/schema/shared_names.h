#pragma once

#include "content/schema.h"

namespace Vantor {

// Types for `NameInput` and `NameOf`: things that scripts name, but that have no row in any sheet.
// The content builder knows all names.

constexpr Pellix::ColumnType NamedAmong(std::string_view things) {
  return {.Means = Pellix::ColumnType::Meaning::RowUid, .Refers = {things}};
}

inline constexpr Pellix::ColumnType kSprite = NamedAmong("the atlases");
/// A node of the networks on the script's map.
inline constexpr Pellix::ColumnType kMapNode = NamedAmong("the nodes of Networks");
/// An object that stands on the script's map.
inline constexpr Pellix::ColumnType kMapObject = NamedAmong("the names of LevelObjects");

/// A screen, by its class. New classes must be added to `open_screens.cpp`.
inline constexpr Pellix::ColumnType kScreen = NamedAmong("the screens of open_screens.cpp");
/// A screen's template, by the name of its asset, which the events of screens carry.
inline constexpr Pellix::ColumnType kTemplate = NamedAmong("the templates");
inline constexpr Pellix::ColumnType kButton = NamedAmong("the buttons");

// Rows and columns of the sheet that the node's input "Sheet" names, which replaces "{0}".
inline constexpr Pellix::ColumnType kRowOfSheet = NamedAmong("{0}");
inline constexpr Pellix::ColumnType kColumnOfSheet = NamedAmong("the columns of {0}");

}  // namespace Vantor
