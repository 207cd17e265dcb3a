#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "entities/entity.h"
#include "game/event_observers.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

struct ColliderData;

/// One part of a destructible object: an entity of its own, with those of the object's colliders
/// whose names hold its prefix. Without health in its row it never breaks.
class DamageableSimPiece {
 public:
  static constexpr std::string_view PIECE_TAG = "tagPiece";

  /// `uid`: a row of the sheet `DamageablePieceData`, in a text that lives as long as the content.
  /// `root` needs a location.
  DamageableSimPiece(Entity& root, std::string_view uid, std::span<const ColliderData> colliders);

  void SetCollidersEnabled(bool is_enabled);
  /// Nothing meets it any more. Its entity stays.
  void Destroy();
  /// Gives its entity back.
  void TearDown();

  Entity* GetEntity() const { return entity_.Get(); }
  std::string_view GetUid() const { return uid_; }
  void AddState(StateHash& hash) const;

 private:
  void CreateCollider(SceneObject& root, const ColliderData& data);
  Vector3 AverageColliderPosition() const;

  std::string_view uid_;
  EntityHandle entity_;
  std::vector<Ref<SceneObject>> collider_objects_;
  bool are_colliders_enabled_ = true;
  bool is_destroyed_ = false;
};

/// Goes with `DamageablePieceDestroyed`.
struct DamageablePieceDestroyedData final : Object {
  DamageablePieceDestroyedData(Pellix::Entity* piece, Pellix::Entity* root)
      : Entity(piece), RootEntity(root) {}

  Pellix::Entity* Entity;
  Pellix::Entity* RootEntity;
};

/// Makes a dynamic object of pieces that are hit and broken one by one.
class DamageableSimComponent final : public CustomComponent<DamageableSimComponent> {
 public:
  /// `object_name`: in the map. `piece_uids` are the content's.
  void Initialize(std::string_view asset_name, std::string_view object_name,
                  std::span<const std::string_view> piece_uids);

  /// Tells of it, then takes its colliders away. Others' pieces are ignored.
  void DestroyPiece(Entity& piece);
  /// Broken pieces do not come back by it.
  void SetCollidersEnabled(bool is_enabled);

  /// The first with that uid; null for none.
  Entity* FindPiece(std::string_view uid) const;
  std::vector<Entity*> GetAllPieces() const;
  /// In the order of the content; peers name a piece by its index.
  const std::vector<DamageableSimPiece>& GetDamageableSimPieceList() const { return pieces_; }
  const std::string& GetRootObjectName() const { return root_object_name_; }

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;
  void LinkToSupport(const DamageableSimPiece& piece) const;

  std::string root_object_name_;
  std::vector<DamageableSimPiece> pieces_;
};

/// Breaks the pieces that have no health left, in the simulation in which this is created.
class DamageableSimController {
 public:
  DamageableSimController();

 private:
  EventObservers events_;
};

}  // namespace Vantor
