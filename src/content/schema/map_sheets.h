#pragma once

#include "content/schema/mission_words.h"
#include "content/schema/sheet_id.h"

namespace Vantor {

// The map's objects: art, whose asset is named by `MongoId`, and the dynamic objects that
// `DynamicTypes` lists. A missing scale counts as 1.
PELLIX_SHEET(MapSheetId::LevelObjects,
             MapObjectColumnId,
             (Name, String),
             (MongoId, kShape),
             (Parent, String),
             (PosX, Float),
             (PosY, Float),
             (PosZ, Float),
             (RotX, Float),
             (RotY, Float),
             (RotZ, Float),
             (ScaleX, Float),
             (ScaleY, Float),
             (ScaleZ, Float));

// The level objects of each type, by name. The types are rows of `SheetId::DynamicObjects`.
PELLIX_SHEET(MapSheetId::DynamicTypes, DynamicTypesColumnId, (DynamicObjects, Strings));

// The map's own script. Only the row "0" is read.
PELLIX_SHEET(MapSheetId::Metadata, MetadataColumnId, (Script, kScript));

// Scripts, and the spawn points, trigger zones and waypoints to which each is attached.
PELLIX_SHEET(MapSheetId::Scripts,
             ScriptColumnId,
             (ScriptedObjects,
              RowsOf(MapSheetId::SpawnPoints, MapSheetId::TriggerZones, MapSheetId::Waypoints)));

PELLIX_SHEET(MapSheetId::SpawnPoints,
             ActionPointColumnId,
             (PosX, Float),
             (PosY, Float),
             (PosZ, Float),
             (RotX, Float),
             (RotY, Float),
             (RotZ, Float));

// Outlines on the ground: entry i of each list belongs to corner i.
PELLIX_SHEET(MapSheetId::TriggerZones,
             TriggerZoneColumnId,
             (PosX, Floats),
             (PosY, Floats),
             (PosZ, Floats));

PELLIX_SHEET(MapSheetId::Waypoints,
             WaypointColumnId,
             (WaypointUids, Strings),
             (PosX, Floats),
             (PosY, Floats),
             (PosZ, Floats));

// Nodes, and the links along which characters walk between them. `Spot` links lead from an endpoint
// to its cover; the other types are directions, as a player sees them. The lists of nodes are
// parallel, and so are those of links. `Rotation`: degrees from +z towards +x.
PELLIX_SHEET(MapSheetId::Networks,
             NetworkColumnId,
             (NodeUids, Strings),
             (NodeTypes, EachOneOf<NodePointType>()),
             (PosX, Floats),
             (PosY, Floats),
             (PosZ, Floats),
             (Rotation, Floats),
             (LinkTypes, Ints),
             (LinkNames, EachOneOf<NodeLinkType>()),
             (LinkOrigins, Strings),
             (LinkDestinations, Strings),
             (LinkReversibles, Ints));

// The tags that a character needs to use a link. Row uids are the numbers in `LinkTypes`.
PELLIX_SHEET(MapSheetId::NetworkLinkTypes, NetworkLinkTypeColumnId, (LinkNames, Strings));

// `CamRefs`: the map's ends; the camera faces the farther one. `CamBounds`: the camera's limits.
PELLIX_SHEET(MapSheetId::CamRefs, CamRefColumnId, (PosX, Float), (PosY, Float), (PosZ, Float));
PELLIX_SHEET(MapSheetId::CamBounds,
             CamBoundColumnId,
             (PosX, Floats),
             (PosY, Floats),
             (PosZ, Floats));

PELLIX_SHEET(MapSheetId::NavMesh,
             NavMeshColumnId,
             (VertA, String),
             (VertB, String),
             (VertC, String),
             (BoundaryIds, Strings));
PELLIX_SHEET(MapSheetId::NavBoundarySet,
             NavBoundaryColumnId,
             (Verts, Strings),
             (CoverX, Floats),
             (CoverY, Floats),
             (CoverZ, Floats));
PELLIX_SHEET(MapSheetId::NavBoundaryVerts,
             NavVertColumnId,
             (PosX, Float),
             (PosY, Float),
             (PosZ, Float));

}  // namespace Vantor
