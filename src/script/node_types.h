#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "core/collections/text_map.h"

namespace Pellix {

class NodeFunction;
class ScriptNode;

/// The nodes that scripts can be made of, by the names that content uses.
class NodeTypes {
 public:
  using Maker = std::function<std::unique_ptr<ScriptNode>()>;

  /// Those of the program. Tests may add their own.
  static NodeTypes& Get();
  NodeTypes(const NodeTypes&) = delete;
  NodeTypes& operator=(const NodeTypes&) = delete;

  /// Each name is used once. Nodes must be made without services: the builder makes them too.
  /// `arguments` are for the constructor, where one class serves several names.
  template <class T>
  void Add(std::string_view name, auto... arguments) {
    AddMaker(name, [=] { return std::make_unique<T>(arguments...); });
  }
  /// Their names take the place of "{0}".
  void AddFunctions(std::string_view name_format, std::span<const NodeFunction> functions);

  /// Null if nothing bears the name, in whichever spelling of generic names.
  std::unique_ptr<ScriptNode> Create(std::string_view name) const;

  void VisitNames(auto&& visit) const {
    for (const auto& [name, maker] : makers_) visit(std::string_view(name));
  }

 private:
  NodeTypes() = default;

  void AddMaker(std::string_view name, Maker maker);

  TextMap<Maker> makers_;
};

}  // namespace Pellix
