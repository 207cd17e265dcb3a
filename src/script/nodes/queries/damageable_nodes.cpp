// Nodes for the objects of a map, and the pieces that can be shot off them.

#include "combat/destructibles/damageable_sim_component.h"
#include "content/schema/shared_names.h"
#include "content/schema/sheet_id.h"
#include "entities/map/sim_map.h"
#include "game/game_service.h"
#include "script/nodes/queries/base_event_node.h"
#include "script/nodes/queries/component_query.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

// Reports destroyed pieces to scripts and finds the map's objects and their pieces. The event node
// copies the piece and its root from the payload into its outputs. The queries start either from
// the map's list of dynamic objects or from one entity's `DamageableSimComponent`, which knows its
// pieces. Objects that no longer exist and pieces without an entity are left out of the lists.
// Without a map there are no objects, so the map queries then give an empty list or null.
class OnDestroyedEventNode final : public BaseEventNode {
 public:
  OnDestroyedEventNode() : BaseEventNode(EventId::DamageablePieceDestroyed, "Destroyed") {}

 private:
  bool Accept(Object* cookie) override {
    const auto* destroyed = dynamic_cast<DamageablePieceDestroyedData*>(cookie);
    if (!destroyed) return false;
    piece_.Value = destroyed->Entity;
    root_.Value = destroyed->RootEntity;
    return true;
  }

  StoredOutput<Entity*> piece_{this, "Entity"};
  StoredOutput<Entity*> root_{this, "Root Entity"};
};

// The span owns nothing: it looks into the list of the map's object manager. Use it at once, as
// the callers do, and don't keep it across anything that may change that list.
std::span<const EntityHandle> GetObjectsOfMap() {
  SimMap* map = GameService::GetSim().Map.Get();
  return map ? map->GetDynamicObjectManager().GetEntities() : std::span<const EntityHandle>();
}

// Adds to the list without clearing it, so that callers can gather the pieces of several roots. An
// entity without the component adds nothing.
void AppendPieces(const ListValue<Entity*>& list, const Entity* root) {
  const auto* damageable = ComponentOf<DamageableSimComponent>(root);
  if (!damageable) return;
  for (const DamageableSimPiece& piece : damageable->GetDamageableSimPieceList()) {
    if (piece.GetEntity()) list->push_back(piece.GetEntity());
  }
}

// The root itself is not part of the result.
ListValue<Entity*> GetAllPieces(KeptEntities& kept, Entity* root) {
  ListValue<Entity*> list = kept.Take();
  AppendPieces(list, root);
  return list;
}

// Each object is followed directly by its own pieces. An object A with pieces a1 and a2, then an
// object B without pieces, gives A, a1, a2, B; with `with_pieces` false it gives A, B.
ListValue<Entity*> GetAllDynamicObjects(KeptEntities& kept, bool with_pieces) {
  ListValue<Entity*> list = kept.Take();
  for (const EntityHandle& object : GetObjectsOfMap()) {
    if (object) list->push_back(object.Get());
    if (with_pieces) AppendPieces(list, object.Get());
  }
  return list;
}

// Goes through the objects in the manager's order and stops at the first match, so if two roots
// share a name, the later one is never found. Objects without the component are passed over.
Entity* FindRootDamageable(const NameOf<&kMapObject>& name) {
  for (const EntityHandle& object : GetObjectsOfMap()) {
    const auto* damageable = object.Find<DamageableSimComponent>();
    if (damageable && damageable->GetRootObjectName() == name.Get()) return object.Get();
  }
  return nullptr;
}

// Searches only the pieces of the given entity, not the whole map. Null means either that the
// entity has no such component or that the piece was not found.
Entity* FindDamageablePiece(Self self, const NameOf<SheetId::DamageablePieceData>& uid) {
  const auto* damageable = ComponentOf<DamageableSimComponent>(self.Entity);
  return damageable ? damageable->FindPiece(uid.Get()) : nullptr;
}

// "IsDamageablePieceNode" tests only for the component, which the roots searched above have as
// well, so it doesn't tell a piece from a root.
const NodeFunction kDamageableQueries[] = {
    {"GetAllDynamicObjectsNode", {"Include Destructible Pieces"}, GetAllDynamicObjects, "Entities"},
    {"FindRootDamageableByIdNode",
     {"Root Object Id"},
     FindRootDamageable,
     "Root Damageable Object"},
    {"DynamicObjects.Damageables.DamageablePieceNode",
     {"Damageable Entity", "Piece UID"},
     FindDamageablePiece,
     "Piece Entity"},
    {"DynamicObjects.Damageables.GetAllDamageablePiecesNode",
     {"Root Damageable Object"},
     GetAllPieces,
     "Piece Entities"},
    {"DynamicObjects.Damageables.IsDamageablePieceNode",
     {"Entity"},
     HasComponent<DamageableSimComponent>,
     "Damageable"},
};

}  // namespace

// The event goes under "Events" and the queries under "Queries", so the two need separate
// prefixes.
void AddDamageableNodes(NodeTypes& types) {
  types.Add<OnDestroyedEventNode>(
      "Vantor.Script.Nodes.Events.Entities.Damageables.OnDestroyedEventNode");
  types.AddFunctions("Vantor.Script.Nodes.Queries.Entities.{0}", kDamageableQueries);
}

}  // namespace Vantor
