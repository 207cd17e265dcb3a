#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/scenes/type.h"
#include "platform/text/enum_table.h"

namespace Pellix {

inline namespace Platform {
class SceneObject;
}

inline namespace Utils {

/// A set of texts that keeps the order of adding.
class StringSet {
 public:
  StringSet() = default;
  explicit StringSet(std::span<const std::string> items);

  /// False when it was there already.
  bool Add(std::string_view item);
  /// Returns the item, or an empty text when it was not there.
  std::string Remove(std::string_view item);
  void Clear() { items_.clear(); }
  bool Contains(std::string_view item) const;
  const std::vector<std::string>& GetItems() const { return items_; }

 private:
  std::vector<std::string> items_;
};

class StringUtils {
 public:
  using List = std::vector<std::string>;

  /// The member whose name `name` begins with, the longest if several match. Ignores case, and
  /// underscores in `name`. Returns the value 0 if `name` is empty. Also returns 0, and logs an
  /// error, if nothing matches or a compared character is neither a letter nor a digit.
  template <class E>
  static E ParseEnum(std::string_view name) {
    if (name.empty()) return E{};
    const int index = FindEnumName(name, EnumTable<E>::GetNames(), typeid(E));
    return index < 0 ? E{} : EnumTable<E>::GetValues()[static_cast<size_t>(index)];
  }

  /// The member with this value, or `fallback` if there is none.
  template <class E>
  static E ParseEnumInt(int value, E fallback) {
    return EnumTable<E>::IsDefined(static_cast<E>(value)) ? static_cast<E>(value) : fallback;
  }

  /// True for "1", "true", "on" and "t" in any case.
  static bool ParseBool(std::string_view text);

  /// Makes an identifier: "btn_close" becomes "BtnClose", and "3dView" becomes "X3DView".
  static std::string PascalCase(std::string_view text);

  /// Removes the `prefix`; false if `name` didn't begin with it.
  static bool RemovePrefix(std::string& name, std::string_view prefix);
  /// The names from the root down to the object, joined with "/".
  static std::string BuildSceneObjectPath(const SceneObject& object);

  struct ElementName {
    std::string VariableName;
    std::string Error;  // Empty if the name is as expected, or with `ignore_errors`.
  };
  /// The name in code of a UI template's element. The object's name should begin with
  /// `expected_prefix`, which is cut off. If `expected_prefix` is `generic_prefix`, a name that
  /// begins with none of `known_prefixes` is accepted, too.
  static ElementName SceneObjectNameToElementName(const SceneObject& object,
                                                  std::string_view expected_prefix,
                                                  std::string_view generic_prefix,
                                                  std::span<const std::string> known_prefixes,
                                                  bool ignore_errors);

  static std::string ListToString(std::span<const std::string> list, std::string_view separator);
  /// Empty pieces are kept; an empty text gives one empty item.
  static List StringToList(std::string_view text, std::string_view separator);
  static std::string ListOfListToString(std::span<const List> lists, std::string_view major,
                                        std::string_view minor);
  static std::vector<List> StringToListOfList(std::string_view text, std::string_view major,
                                              std::string_view minor);

  /// For "did you mean": the candidate that is the fewest edits away from `text`, ignoring case;
  /// the first one of several. Empty without candidates.
  static std::string_view FindNearest(std::string_view text,
                                      std::span<const std::string_view> candidates);

  /// Whether the text looks like Base64, ignoring blanks around it.
  static bool IsBase64String(std::string_view text);

 private:
  static int FindEnumName(std::string_view name, std::span<const std::string_view> names,
                          const std::type_info& type);
};

}  // namespace Utils
}  // namespace Pellix
