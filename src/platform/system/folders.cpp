#include "platform/system/folders.h"

#include <utility>

namespace Pellix::inline Platform {

namespace {

std::string data_folder;
std::string shipped_folder;

}  // namespace

const std::string& Folders::GetData() { return data_folder; }
const std::string& Folders::GetShipped() { return shipped_folder; }

std::string Folders::FindShipped(std::string_view path) {
  return LeadsOutside(path) ? "" : shipped_folder + "/" + std::string(path);
}

bool Folders::LeadsOutside(std::string_view path) {
  // The system reads a path only up to a zero character.
  return path.find('\0') != std::string_view::npos || path.starts_with('/') || path == ".." ||
         path.starts_with("../") || path.ends_with("/..") ||
         path.find("/../") != std::string_view::npos;
}

void Folders::Start(std::string data, std::string shipped) {
  data_folder = std::move(data);
  shipped_folder = std::move(shipped);
}

}  // namespace Pellix::inline Platform
