#include "loaders/node_network_reader.h"

#include <algorithm>
#include <cmath>

#include "content/schema/map_sheets.h"
#include "core/collections/text_map.h"
#include "core/logging/debug.h"

namespace Vantor {
namespace {

class NetworkReader {
 public:
  NetworkReader(const ContentDatabase& map, const Row& row) : map_(map), row_(row) {}

  std::unique_ptr<NodeNetwork> Read() {
    return ReadNodes() && ReadLinks() ? std::move(network_) : nullptr;
  }

 private:
  bool ReadNodes() {
    const auto ids = row_.GetStringArray(NetworkColumnId::NodeUids);
    const auto types = row_.GetStringArray(NetworkColumnId::NodeTypes);
    const auto x = row_.GetFloatArray(NetworkColumnId::PosX);
    const auto y = row_.GetFloatArray(NetworkColumnId::PosY);
    const auto z = row_.GetFloatArray(NetworkColumnId::PosZ);
    const auto facings = row_.GetFloatArray(NetworkColumnId::Rotation);
    const size_t count = GetCommonLength(
        "node", {ids.size(), types.size(), x.size(), y.size(), z.size(), facings.size()});
    for (size_t i = 0; i < count; i++) AddNode(ids[i], types[i], {x[i], y[i], z[i]}, facings[i]);
    return count > 0;
  }

  void AddNode(std::string_view id, std::string_view type_name, const Vector3& position,
               float facing) {
    const auto type = EnumTable<NodePointType>::Find(type_name);
    const char* fault = !type                                           ? "its type is unknown"
                        : !IsFinite(position) || !std::isfinite(facing) ? "its place is no number"
                        : points_.contains(id)                          ? "its id is taken"
                                                                        : nullptr;
    if (fault) {
      Debug::LogWarningFormat("Node {0} of network {1} is left out: {2}", id, row_.GetUid(), fault);
    } else {
      points_.emplace(id, &network_->AddPoint(std::string(id), *type, position, facing));
    }
  }

  bool ReadLinks() {
    const auto restrictions = row_.GetIntArray(NetworkColumnId::LinkTypes);
    const auto names = row_.GetStringArray(NetworkColumnId::LinkNames);
    const auto origins = row_.GetStringArray(NetworkColumnId::LinkOrigins);
    const auto destinations = row_.GetStringArray(NetworkColumnId::LinkDestinations);
    const auto reversibles = row_.GetIntArray(NetworkColumnId::LinkReversibles);
    const size_t count = GetCommonLength(
        "link", {restrictions.size(), names.size(), origins.size(), destinations.size(),
                 reversibles.empty() ? names.size() : reversibles.size()});
    for (size_t i = 0; i < count; i++) {
      AddLink(names[i], origins[i], destinations[i], restrictions[i],
              reversibles.empty() || reversibles[i] != 0);
    }
    return count > 0;
  }

  void AddLink(std::string_view type_name, std::string_view origin_id,
               std::string_view destination_id, int32_t restriction, bool is_reversible) {
    const auto type = EnumTable<NodeLinkType>::Find(type_name);
    if (!type) {
      Debug::LogWarningFormat("Game client does not support this link yet: {0}", type_name);
      return;
    }
    const auto origin = points_.find(origin_id);
    const auto destination = points_.find(destination_id);
    if (origin == points_.end() || destination == points_.end()) {
      Debug::LogWarningFormat(
          "The link from {0} to {1} is left out: network {2} lacks an end of it", origin_id,
          destination_id, row_.GetUid());
      return;
    }
    const auto tags =
        map_.GetStringArray(std::to_string(restriction), NetworkLinkTypeColumnId::LinkNames);
    network_->AddLink(*type, *origin->second, *destination->second,
                      NodeLink::Tags(tags.begin(), tags.end()), is_reversible);
  }

  /// The length of the shortest of several parallel lists; 0 if one of them is missing.
  size_t GetCommonLength(const char* kind, std::initializer_list<size_t> lengths) const {
    const auto [shortest, longest] = std::minmax(lengths);
    if (shortest == 0) {
      Debug::LogWarningFormat("Null {0} array entry for network named: {1}", kind, row_.GetUid());
    } else if (shortest != longest) {
      Debug::LogWarningFormat(
          "Mismatching array lengths in {0} info for network: {1}. Some information may be lost.",
          kind, row_.GetUid());
    }
    return shortest;
  }

  const ContentDatabase& map_;
  const Row& row_;
  std::unique_ptr<NodeNetwork> network_ = std::make_unique<NodeNetwork>(std::string(row_.GetUid()));
  TextMap<NodePoint*> points_;
};

}  // namespace

std::unique_ptr<NodeNetwork> ReadNodeNetwork(const ContentDatabase& map, const Row& row) {
  return NetworkReader(map, row).Read();
}

}  // namespace Vantor
