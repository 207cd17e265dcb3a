#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <utility>

#include "entities/entity.h"

namespace Vantor {

/// Something that a map names. An entity stands for it where it has a script or a position.
class MapPlace {
 public:
  MapPlace(const MapPlace&) = delete;
  MapPlace& operator=(const MapPlace&) = delete;

  const std::string& GetUid() const { return uid_; }
  /// Null if the place has none.
  Entity* GetEntity() const { return entity_.Get(); }

  void AddState(StateHash& hash) const;

 protected:
  explicit MapPlace(std::string_view uid) : uid_(uid) {}
  /// Takes the entity along.
  ~MapPlace();

  Entity& CreateEntity();
  /// On the entity, which is made if need be. Nothing happens without a `script_id`.
  void RunScript(std::string_view script_id);

 private:
  std::string uid_;
  EntityHandle entity_;
};

/// All places of one kind on a map, in the order of its data. They stay where they are in memory.
template <class Place>
class MapPlaces {
 public:
  template <class... Arguments>
  Place& Add(Arguments&&... arguments) {
    return places_.emplace_back(std::forward<Arguments>(arguments)...);
  }

  /// The first with this uid, or null.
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
