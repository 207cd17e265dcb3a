#include "platform/system/folders.h"

#include <utility>

namespace Pellix::inline Platform {

namespace {

std::string data_folder;
std::string shipped_folder;

}  // namespace

const std::string& Folders::GetData() { return data_folder; }
const std::string& Folders::GetShipped() { return shipped_folder; }

void Folders::Start(std::string data, std::string shipped) {
  data_folder = std::move(data);
  shipped_folder = std::move(shipped);
}

}  // namespace Pellix::inline Platform
