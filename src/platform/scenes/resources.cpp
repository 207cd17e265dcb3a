/*
 * Reads shipped files whole and synchronously, with text built on bytes: a missing file gives no
 * value from either loader, so callers can tell it from an empty file.
 */
#include "platform/scenes/resources.h"

#include "platform/system/files.h"
#include "platform/system/folders.h"

namespace Pellix::inline Platform {

std::optional<Bytes> Resources::LoadBytes(std::string_view path) {
  const std::string full_path = Folders::FindShipped("resources/" + std::string(path));
  if (!Files::Exists(full_path)) return std::nullopt;
  return Files::ReadAll(full_path);
}

std::optional<std::string> Resources::LoadText(std::string_view path) {
  const std::optional<Bytes> bytes = LoadBytes(path);
  if (!bytes) return std::nullopt;
  return std::string(AsText(*bytes));
}

}  // namespace Pellix::inline Platform
