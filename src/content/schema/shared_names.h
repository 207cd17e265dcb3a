#pragma once

#include "content/schema.h"

namespace Vantor {

// Types for `NameInput` and `NameOf`: names in scripts that aren't the uids of one fixed sheet.
// The content builder checks them.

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
/// The asset name of a screen's template, as in the payloads of events about screens.
inline constexpr Pellix::ColumnType kTemplate = NamedAmong("the templates");
inline constexpr Pellix::ColumnType kButton = NamedAmong("the buttons");

// Rows and columns of a sheet. "{0}" stands for its name, the value of the node's input "Sheet".
inline constexpr Pellix::ColumnType kRowOfSheet = NamedAmong("{0}");
inline constexpr Pellix::ColumnType kColumnOfSheet = NamedAmong("the columns of {0}");

}  // namespace Vantor
