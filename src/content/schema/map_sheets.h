#pragma once

#include "content/schema.h"

namespace Vantor {

/// The sheets of a map's own database.
PELLIX_ENUM(MapSheetId,
            CamBounds,
            CamRefs,
            DynamicTypes,
            LevelObjects,
            Metadata,
            NavBoundarySet,
            NavBoundaryVerts,
            NavMesh,
            Networks,
            NetworkLinkTypes,
            Scripts,
            SpawnPoints,
            TriggerZones,
            Waypoints);

// What stands in the map. A missing scale is 1.
PELLIX_SHEET(MapSheetId::LevelObjects,
             MapObjectColumnId,
             (Name, String),
             (MongoId, String),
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

// Dynamic objects of the game's content, and the names of the level objects that are such.
PELLIX_SHEET(MapSheetId::DynamicTypes, DynamicTypesColumnId, (DynamicObjects, Strings));

// Only the row "0" counts.
PELLIX_SHEET(MapSheetId::Metadata, MetadataColumnId, (Script, String));

// Scripts, and the points, zones and waypoints that each drives.
PELLIX_SHEET(MapSheetId::Scripts, ScriptColumnId, (ScriptedObjects, Strings));

PELLIX_SHEET(MapSheetId::SpawnPoints,
             ActionPointColumnId,
             (PosX, Float),
             (PosY, Float),
             (PosZ, Float),
             (RotX, Float),
             (RotY, Float),
             (RotZ, Float));

// Outlines on the ground, entry for entry.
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

// Nodes and the links between them. All lists of nodes belong together, and all lists of links.
PELLIX_SHEET(MapSheetId::Networks,
             NetworkColumnId,
             (NodeUids, Strings),
             (NodeTypes, Strings),
             (PosX, Floats),
             (PosY, Floats),
             (PosZ, Floats),
             (Rotation, Floats),
             (LinkTypes, Ints),
             (LinkNames, Strings),
             (LinkOrigins, Strings),
             (LinkDestinations, Strings),
             (LinkReversibles, Ints));

// Who may use the links that name a row.
PELLIX_SHEET(MapSheetId::NetworkLinkTypes, NetworkLinkTypeColumnId, (LinkNames, Strings));

// The points along which the camera goes, in this order, and the outline that it keeps to.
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

/// What each map needs, by the map's asset name.
PELLIX_ENUM(MapContentsManifestSheetId, MapsManifest);
PELLIX_SHEET(MapContentsManifestSheetId::MapsManifest,
             MapsManifestColumnId,
             (ArtAssets, Strings),
             (Scripts, Strings),
             (DynamicObjects, Strings));

Pellix::Schema GetMapSchema();
Pellix::Schema GetMapContentsManifestSchema();

}  // namespace Vantor
