/*
 * Completes the parallel lists of a map and then checks what its sheets say about each other:
 * networks, outlines, the camera, objects and scripts. `CompleteMap` must fill the lists first,
 * because the checker reads several of them with one index. Within a network, nodes are collected
 * before links, and links before the walks over them are judged. Faults become problems with the
 * place of their cell or row, and the checks go on. Names that other tables use, or that must
 * exist elsewhere, go to `References`.
 */
#include "map_checks.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "content/schema/map_sheets.h"
#include "content/schema/shared_names.h"
#include "parallel_lists.h"
#include "platform/text/format.h"

namespace Vantor {

namespace {

using Pellix::EnumTable;
using Pellix::Format;
using Pellix::ColumnTypes::RowOf;
using FloatList = std::vector<float>;
using IntList = std::vector<int32_t>;
using StringList = std::vector<std::string>;

// The columns of a group describe the same items, so entry i of one belongs to entry i of the
// others. `MapChecker` relies on this when it reads `types[i]` for `uids[i]` or `z[i]` for `x[i]`
// without comparing lengths.
const ParallelLists kMapLists[] = {
    {.Needed = {},
     .Optional = {TriggerZoneColumnId::PosX, TriggerZoneColumnId::PosY, TriggerZoneColumnId::PosZ}},
    {.Needed = {},
     .Optional = {CamBoundColumnId::PosX, CamBoundColumnId::PosY, CamBoundColumnId::PosZ}},
    {.Needed = {},
     .Optional = {WaypointColumnId::WaypointUids, WaypointColumnId::PosX, WaypointColumnId::PosY,
                  WaypointColumnId::PosZ}},
    {.Needed = {NetworkColumnId::NodeUids, NetworkColumnId::NodeTypes},
     .Optional = {NetworkColumnId::PosX, NetworkColumnId::PosY, NetworkColumnId::PosZ,
                  NetworkColumnId::Rotation}},
    {.Needed = {NetworkColumnId::LinkNames, NetworkColumnId::LinkOrigins,
                NetworkColumnId::LinkDestinations},
     .Optional = {NetworkColumnId::LinkTypes}},
};

struct Node {
  NodePointType Type;
  std::string Place;
  // Set by `AddLink` for both ends of a link; a node that still has false at the end is reported
  // as isolated.
  bool IsLinked = false;
};

struct Link {
  NodeLinkType Type;
  std::string Origin;
  std::string Destination;
  int32_t Restriction;  // 0: any character may use the link.
  std::string Place;
};

// Serves one map: `all_nodes_` grows over all its networks, while `nodes_` and `links_` start anew
// for each.
class MapChecker {
 public:
  MapChecker(const SheetBuilder& map, References& references, Problems& problems)
      : map_(map), references_(references), problems_(problems) {}

  void Check() {
    for (const std::string& network : map_.GetUids(MapSheetId::Networks)) CheckNetwork(network);
    CheckOutlines<TriggerZoneColumnId>(MapSheetId::TriggerZones);
    CheckOutlines<CamBoundColumnId>(MapSheetId::CamBounds);
    CheckCamera();
    CheckObjects();
    CheckScripts();
  }

 private:
  void CheckNetwork(const std::string& network) {
    using Columns = NetworkColumnId;
    const auto uids = map_.Get<StringList>(network, Columns::NodeUids);
    const auto types = map_.Get<StringList>(network, Columns::NodeTypes);
    const auto links = map_.Get<StringList>(network, Columns::LinkNames);
    const auto origins = map_.Get<StringList>(network, Columns::LinkOrigins);
    const auto destinations = map_.Get<StringList>(network, Columns::LinkDestinations);
    const auto restrictions = map_.Get<IntList>(network, Columns::LinkTypes);
    nodes_.clear();
    links_.clear();
    for (size_t i = 0; i < uids.size(); i++) {
      const std::string& place = map_.GetPlace(network, Columns::NodeUids, i);
      // An unknown type counts as Endpoint, which is neither cover nor PassThrough, so the checks
      // can go on.
      const auto type = EnumTable<NodePointType>::Find(types[i]).value_or(NodePointType::Endpoint);
      // Compared over the whole map, not just this network. If the network itself repeats a node,
      // `try_emplace` keeps the first one, and links are judged by its type.
      if (!all_nodes_.insert(uids[i]).second) {
        problems_.Add(place, Format("there is another node {0} in this map", uids[i]));
      }
      nodes_.try_emplace(uids[i], Node{type, place});
      references_.AddRow(kMapNode.Refers[0], uids[i]);
    }
    for (size_t i = 0; i < links.size(); i++) {
      AddLink({EnumTable<NodeLinkType>::Find(links[i]).value_or(NodeLinkType::None), origins[i],
               destinations[i], restrictions[i], map_.GetPlace(network, Columns::LinkNames, i)});
    }
    // Waits for the last link, since a walk is compared with all links of the network, including
    // later ones.
    for (const Link& link : links_) CheckWalk(link);
    for (const auto& [uid, node] : nodes_) {
      if (!node.IsLinked) problems_.Add(node.Place, Format("no link leads to or from {0}", uid));
    }
  }

  // A link with an unknown end is reported and left out, so that `CheckWalk` can look up each
  // destination. The origin is marked first: if A leads to a missing X, the link is reported, but
  // A is not called isolated as well.
  void AddLink(const Link& link) {
    for (const std::string& end : {link.Origin, link.Destination}) {
      const auto node = nodes_.find(end);
      if (node == nodes_.end()) {
        problems_.Add(link.Place, Format("there is no node {0} in this network", end));
        return;
      }
      node->second.IsLinked = true;
    }
    if (link.Restriction != 0) {
      references_.Add({link.Place, "LinkTypes"}, RowOf(MapSheetId::NetworkLinkTypes),
                      std::to_string(link.Restriction));
    }
    links_.push_back(link);
  }

  // `link` must be an element of `links_`, not a copy, because it is recognized by its address.
  void CheckWalk(const Link& link) {
    const NodePointType type = nodes_.at(link.Destination).Type;
    const bool leads_to_cover =
        type == NodePointType::CoverCrouching || type == NodePointType::CoverStanding;
    const std::string name = EnumTable<NodeLinkType>::GetName(link.Type);
    // True in both wrong cases: a Spot link to something other than cover, and another link to
    // cover.
    if (leads_to_cover != (link.Type == NodeLinkType::Spot)) {
      problems_.Add(link.Place, "links to cover, and only these, must be of type Spot");
    }
    // Several Spot links may leave the same node, and none has to lead on.
    if (link.Type == NodeLinkType::Spot) return;
    const auto is_twin = [&](const Link& other) {
      return other.Type == link.Type && other.Origin == link.Origin &&
             other.Restriction == link.Restriction;
    };
    // A link is its own twin, so the search finds at least that. With A to B and A to C of equal
    // type and restriction, the first finds itself, while the second finds the first and is
    // reported. The destination plays no part.
    if (&*std::ranges::find_if(links_, is_twin) != &link) {
      problems_.Add(link.Place, Format("another {0} from {1} comes first, so nobody takes this one",
                                       name, link.Origin));
    }
    // A PassThrough node needs a link of the same type that leads on from it; a link of another
    // type does not count.
    if (type == NodePointType::PassThrough && std::ranges::none_of(links_, [&](const Link& next) {
          return next.Type == link.Type && next.Origin == link.Destination;
        })) {
      problems_.Add(link.Place, Format("the way {0} ends at {1}, where nobody can stop", name,
                                       link.Destination));
    }
  }

  // Sums the cross products of neighbouring corners, which gives twice the area, with a sign for
  // the direction. A rectangle of 2 by 3 gives 0 + 6 + 6 + 0 = 12. The height is ignored. Without
  // corners the loop does not run, so the remainder is never taken by zero.
  template <class Columns>
  void CheckOutlines(MapSheetId sheet) {
    for (const std::string& uid : map_.GetUids(sheet)) {
      const auto x = map_.Get<FloatList>(uid, Columns::PosX);
      const auto z = map_.Get<FloatList>(uid, Columns::PosZ);
      float doubled_area = 0;
      for (size_t i = 0; i < x.size(); i++) {
        const size_t next = (i + 1) % x.size();
        doubled_area += x[i] * z[next] - x[next] * z[i];
      }
      // Compared with the doubled area, so the limit is an area of 0.005. Fewer than three
      // corners, or corners in one line, stay below it.
      constexpr float kSmallest = 0.01F;
      if (std::abs(doubled_area) < kSmallest) {
        problems_.Add(map_.GetPlace(uid, sheet), Format("{0} has no area", uid));
      }
    }
  }

  void CheckCamera() {
    const auto points = map_.GetUids(MapSheetId::CamRefs);
    // A map without any points passes.
    if (points.size() == 1) {
      problems_.Add(map_.GetPlace(points[0], MapSheetId::CamRefs),
                    "the camera needs two points, one at each end of the map");
    }
    const auto bounds = map_.GetUids(MapSheetId::CamBounds);
    if (bounds.size() > 1) {
      problems_.Add(map_.GetPlace(bounds[1], MapSheetId::CamBounds),
                    "the camera has one outline only");
    }
  }

  // The order of the three loops matters: the types are checked against the names of all objects,
  // and the last loop needs the names from all types.
  void CheckObjects() {
    std::set<std::string> names;
    std::set<std::string> dynamic_names;
    for (const std::string& uid : map_.GetUids(MapSheetId::LevelObjects)) {
      const auto name = map_.Get<std::string>(uid, MapObjectColumnId::Name);
      names.insert(name);
      references_.AddRow(kMapObject.Refers[0], name);
    }
    for (const std::string& type : map_.GetUids(MapSheetId::DynamicTypes)) {
      const std::string& place = map_.GetPlace(type, MapSheetId::DynamicTypes);
      references_.Add(map_.NameRow(type, MapSheetId::DynamicTypes), RowOf(SheetId::DynamicObjects),
                      type);
      for (const auto& name : map_.Get<StringList>(type, DynamicTypesColumnId::DynamicObjects)) {
        if (!names.contains(name)) {
          problems_.Add(place, Format("no level object has the name {0}", name));
        }
        // Shared by all types, so the second mention of a name is reported.
        if (!dynamic_names.insert(name).second) {
          problems_.Add(place, Format("{0} is of another type already", name));
        }
      }
    }
    for (const std::string& uid : map_.GetUids(MapSheetId::LevelObjects)) {
      // An object with an empty `MongoId` is accepted if one of the types lists its name.
      if (map_.Get<std::string>(uid, MapObjectColumnId::MongoId).empty() &&
          !dynamic_names.contains(map_.Get<std::string>(uid, MapObjectColumnId::Name))) {
        problems_.Add(map_.GetPlace(uid, MapSheetId::LevelObjects),
                      Format("{0} needs an asset, or a type in DynamicTypes", uid));
      }
    }
  }

  void CheckScripts() {
    // Shared by all scripts, so an object may be listed once in the whole map.
    std::set<std::string> scripted;
    for (const std::string& script : map_.GetUids(MapSheetId::Scripts)) {
      const std::string& place = map_.GetPlace(script, MapSheetId::Scripts);
      references_.Add(map_.NameRow(script, MapSheetId::Scripts), kScript, script);
      for (const auto& object : map_.Get<StringList>(script, ScriptColumnId::ScriptedObjects)) {
        if (!scripted.insert(object).second) {
          problems_.Add(place, Format("{0} has another script already", object));
        }
      }
    }
  }

  const SheetBuilder& map_;
  References& references_;
  Problems& problems_;
  std::set<std::string> all_nodes_;
  // The nodes and links of the network that is being checked.
  std::map<std::string, Node> nodes_;
  std::vector<Link> links_;
};

}  // namespace

// Changes `map` in the first step and only reads it in the second.
void CompleteMap(SheetBuilder& map, References& references, Problems& problems) {
  CompleteLists(map, kMapLists, problems);
  MapChecker(map, references, problems).Check();
}

}  // namespace Vantor
