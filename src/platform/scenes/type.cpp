/*
 * Gives classes readable names and lets registered ones be found by name. `Type::Of` makes an
 * entry on first use, with just a full name; `Types::Add` fills in the base and maker and enters
 * the type in the map that `Types::Find` searches.
 */
#include "platform/scenes/type.h"

#include <cxxabi.h>

#include <cassert>
#include <cstdlib>
#include <map>
#include <typeindex>
#include <unordered_map>

namespace Pellix::inline Platform {

namespace {

// Built on first use, so it exists whenever registration begins. `std::less<>` allows lookups by
// `string_view` without a copy.
std::map<std::string, const Type*, std::less<>>& TypesByName() {
  static std::map<std::string, const Type*, std::less<>> types;
  return types;
}

}  // namespace

std::string Object::ToText() const { return Type::Of(*this).GetFullName(); }

std::string DemangledNameOf(const char* symbol) {
  int status = 0;
  // The demangler allocates the text with `malloc`, hence `std::free`.
  const std::unique_ptr<char, decltype(&std::free)> name(
      abi::__cxa_demangle(symbol, nullptr, nullptr, &status), &std::free);
  return status == 0 ? name.get() : symbol;
}

std::string FullNameOf(const std::type_info& type) {
  std::string name = DemangledNameOf(type.name());
  constexpr std::string_view kUnnamed = "(anonymous namespace)::";
  for (size_t i = name.find(kUnnamed); i != std::string::npos; i = name.find(kUnnamed)) {
    name.erase(i, kUnnamed.size());
  }
  for (size_t colons = name.find("::"); colons != std::string::npos; colons = name.find("::")) {
    name.replace(colons, 2, ".");
  }
  return name;
}

// The search runs backwards from the first "<", or from the end if there is none: "A.Box<A.Item>"
// gives "Box<A.Item>".
std::string_view Type::GetShortName() const {
  const std::string_view name = full_name_;
  // Dots inside angle brackets belong to template arguments.
  const size_t dot = name.rfind('.', name.find('<'));
  return dot == std::string_view::npos ? name : name.substr(dot + 1);
}

bool Type::IsA(const Type& type) const {
  for (const Type* t = this; t; t = t->base_) {
    if (t == &type) return true;
  }
  return false;
}

Type& Type::Of(const std::type_info& type) {
  static std::unordered_map<std::type_index, std::unique_ptr<Type>> types;
  // The map may rehash, but the `Type` behind the pointer keeps its address.
  std::unique_ptr<Type>& entry = types[type];
  if (!entry) entry.reset(new Type(FullNameOf(type)));
  return *entry;
}

const Type* Types::Find(std::string_view full_name) {
  const auto found = TypesByName().find(full_name);
  return found == TypesByName().end() ? nullptr : found->second;
}

void Types::Add(const std::type_info& info, std::string_view name, const Type* base,
                Type::Maker maker) {
  Type& type = Type::Of(info);
  if (!name.empty()) type.full_name_ = name;
  type.base_ = base;
  type.maker_ = maker;
  // `emplace` keeps an existing entry, so adding the same class again under its name passes the
  // assertion.
  [[maybe_unused]] const Type* known = TypesByName().emplace(type.full_name_, &type).first->second;
  assert(known == &type && "two types have one name");
}

}  // namespace Pellix::inline Platform
