#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/math/vector.h"
#include "platform/scenes/scene_object.h"
#include "platform/text/enum_table.h"

namespace Pellix::inline Platform {

/// Finds the object to which content refers by `name`; null if there is none.
using AssetFinder = std::function<Ref<EngineObject>(std::string_view name)>;

/// A setting's value in content. For an invalid text, `Read` returns false and, except for lists,
/// changes nothing.
struct SettingValue {
  std::string_view Text;
  const AssetFinder& FindAsset;

  bool Read(std::string& value) const {
    value = Text;
    return true;
  }
  /// Valid for as long as `Text`.
  bool Read(std::string_view& value) const {
    value = Text;
    return true;
  }
  /// "true" or "false".
  bool Read(bool& value) const;
  bool Read(int32_t& value) const;
  bool Read(uint32_t& value) const;
  bool Read(float& value) const;
  // Numbers separated by blanks.
  bool Read(Vector2& value) const;
  bool Read(Vector3& value) const;
  bool Read(Vector4& value) const;
  /// "R G B" or "R G B A", numbers from 0 to 1, or "#rrggbb". Opaque without "A".
  bool Read(Color& value) const;
  /// By name, for enumerations made by `PELLIX_ENUM`.
  template <class E>
  requires std::is_enum_v<E>
  bool Read(E& value) const {
    const auto found = EnumTable<E>::Find(Text);
    if (found) value = *found;
    return found.has_value();
  }
  /// An asset by its name; an empty text is null. In a blueprint also an object of the same tree,
  /// or its component: "." is the object itself, "./knob" one below it, "/knob" one below the root.
  template <class T>
  bool Read(Ref<T>& value) const {
    const Ref<EngineObject> named = Text.empty() ? nullptr : FindAsset(Text);
    Ref<T> found = As<T>(named);
    if constexpr (std::is_base_of_v<Component, T>) {
      if (const Ref<SceneObject> object = As<SceneObject>(named)) found = object->Get<T>();
    }
    if (!found && !Text.empty()) return false;
    value = found;
    return true;
  }
  /// Entries are separated by ",". Invalid ones become empty entries.
  template <class T>
  bool Read(std::vector<T>& list) const {
    bool is_sound = true;
    list.clear();
    for (const std::string_view text : Split()) {
      is_sound &= SettingValue{text, FindAsset}.Read(list.emplace_back());
    }
    return is_sound;
  }

 private:
  /// Empty if the text has more than `most` numbers, or anything that isn't a number.
  std::vector<float> ReadNumbers(size_t most) const;
  std::vector<std::string_view> Split() const;
};

}  // namespace Pellix::inline Platform
