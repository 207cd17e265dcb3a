#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <utility>

#include "entities/entity.h"

namespace Vantor {

/// A named place of a map. It has an entity if it has a script or is an `ActionPoint`.
class MapPlace {
 public:
  MapPlace(const MapPlace&) = delete;
  MapPlace& operator=(const MapPlace&) = delete;

  const std::string& GetUid() const { return uid_; }
  /// Null if the place has no entity.
  Entity* GetEntity() const { return entity_.Get(); }

  void AddState(StateHash& hash) const;

 protected:
  explicit MapPlace(std::string_view uid) : uid_(uid) {}
  /// Destroys the entity too.
  ~MapPlace();

  Entity& CreateEntity();
  /// Runs the script on the entity, which is created if needed. Ignores an empty `script_id`.
  void RunScript(std::string_view script_id);

 private:
  std::string uid_;
  EntityHandle entity_;
};

/// All places of one kind on a map, in the order of its data. Their addresses never change.
template <class Place>
class MapPlaces {
 public:
  template <class... Arguments>
  Place& Add(Arguments&&... arguments) {
    return places_.emplace_back(std::forward<Arguments>(arguments)...);
  }

  /// The first place with this uid, or null.
  Place* Find(std::string_view uid) {
    for (Place& place : places_) {
      if (place.GetUid() == uid) return &place;
    }
    return nullptr;
  }
  const std::deque<Place>& GetAll() const { return places_; }

 protected:
  std::deque<Place> places_;
};

}  // namespace Vantor
