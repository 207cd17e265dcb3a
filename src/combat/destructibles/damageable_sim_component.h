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

/// One piece of a destructible object, with a separate entity. The piece's row in the sheet
/// `DamageablePieceData` determines which of the object's colliders belong to it. If the row
/// defines no health, the piece can't be broken.
class DamageableSimPiece {
 public:
  static constexpr std::string_view PIECE_TAG = "tagPiece";

  /// `root`: the entity of the whole object, which must have a location. `uid`: a row of the sheet
  /// `DamageablePieceData`; this string must stay valid as long as the content is loaded.
  DamageableSimPiece(Entity& root, std::string_view uid, std::span<const ColliderData> colliders);
  /// Can't be copied, since it owns its entity and colliders.
  DamageableSimPiece(DamageableSimPiece&&) = default;

  void SetCollidersEnabled(bool is_enabled);
  /// Deactivates the piece's colliders for good. Its entity continues to exist.
  void Destroy();
  /// Destroys the piece's colliders and its entity.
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

/// The payload of the event `DamageablePieceDestroyed`.
struct DamageablePieceDestroyedData final : Object {
  DamageablePieceDestroyedData(Pellix::Entity* piece, Pellix::Entity* root)
      : Entity(piece), RootEntity(root) {}

  Pellix::Entity* Entity;
  Pellix::Entity* RootEntity;
};

/// Attached to a destructible object. The object's pieces are hit and broken separately.
class DamageableSimComponent final : public CustomComponent<DamageableSimComponent> {
 public:
  /// `object_name`: the object's name in the map. The strings of `piece_uids` must stay valid as
  /// long as the content is loaded.
  void Initialize(std::string_view asset_name, std::string_view object_name,
                  std::span<const std::string_view> piece_uids);

  /// Sends `DamageablePieceDestroyed`, then deactivates the piece's colliders for good. Does
  /// nothing if the piece belongs to another object.
  void DestroyPiece(Entity& piece);
  /// Enables or disables the colliders of all pieces that aren't broken.
  void SetCollidersEnabled(bool is_enabled);

  /// The first piece with this uid; null if there is none.
  Entity* FindPiece(std::string_view uid) const;
  std::vector<Entity*> GetAllPieces() const;
  /// All pieces, in the order in which `Initialize` has created them. Network messages identify a
  /// piece by its index in this list.
  const std::vector<DamageableSimPiece>& GetDamageableSimPieceList() const { return pieces_; }
  const std::string& GetRootObjectName() const { return root_object_name_; }

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;
  void LinkToSupport(const DamageableSimPiece& piece) const;

  std::string root_object_name_;
  std::vector<DamageableSimPiece> pieces_;
};

/// Breaks a piece of a destructible object when the piece's health reaches 0. The simulations of
/// server and client each have their own controller.
class DamageableSimController {
 public:
  DamageableSimController();

 private:
  EventObservers events_;
};

}  // namespace Vantor
