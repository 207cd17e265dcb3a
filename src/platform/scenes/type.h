#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>

#include "platform/scenes/object.h"

namespace Pellix::inline Platform {

/// Namespaces and class joined with ".", as content and logs spell them.
std::string FullNameOf(const std::type_info& type);
/// Demangles a C++ symbol; returns any other text unchanged.
std::string DemangledNameOf(const char* symbol);

/// A class at run time. There is one `Type` for each class, so addresses may be compared.
class Type {
 public:
  using Maker = std::unique_ptr<Object> (*)();

  template <class T>
  static const Type& Of() {
    static const Type& type = Of(typeid(T));
    return type;
  }
  /// The exact class of `object`.
  static const Type& Of(const Object& object) { return Of(typeid(object)); }

  Type(const Type&) = delete;
  Type& operator=(const Type&) = delete;

  const std::string& GetFullName() const { return full_name_; }
  std::string_view GetShortName() const;
  /// The base that was named at registration, or null.
  const Type* GetBase() const { return base_; }
  /// True for the type itself and for every registered base above it.
  bool IsA(const Type& type) const;
  /// A new object, or null when the class is abstract, needs arguments or was never registered.
  std::unique_ptr<Object> Create() const { return maker_ ? maker_() : nullptr; }

 private:
  friend class Types;

  explicit Type(std::string full_name) : full_name_(std::move(full_name)) {}
  static Type& Of(const std::type_info& type);

  std::string full_name_;
  const Type* base_ = nullptr;
  Maker maker_ = nullptr;
};

/// Classes that can be found by name. Register them in a function that the program calls at start:
/// registration before `main` has no order and can be dropped by the linker.
class Types {
 public:
  /// Makes `T` findable by `name`, or by its full name if `name` is empty.
  template <class T, class Base = void>
  static void Register(std::string_view name = {}) {
    const Type* base = nullptr;
    if constexpr (!std::is_void_v<Base>) {
      static_assert(std::is_base_of_v<Base, T>);
      base = &Type::Of<Base>();
    }
    Type::Maker maker = nullptr;
    if constexpr (std::is_base_of_v<Object, T> && std::is_default_constructible_v<T>) {
      maker = [] { return std::unique_ptr<Object>(std::make_unique<T>()); };
    }
    Add(typeid(T), name, base, maker);
  }

  /// Exact and case-sensitive; null if no registered class has this name.
  static const Type* Find(std::string_view full_name);

 private:
  static void Add(const std::type_info& type, std::string_view name, const Type* base,
                  Type::Maker maker);
};

}  // namespace Pellix::inline Platform
