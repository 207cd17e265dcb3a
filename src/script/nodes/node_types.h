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
  /// Their names replace "{0}".
  void AddFunctions(std::string_view name_format, std::span<const NodeFunction> functions);

  /// While one lives, what is added acts on the player's screen: in the server's simulation a flow
  /// only passes through it, by its first way out, and it preloads nothing.
  class ForPlayer {
   public:
    explicit ForPlayer(NodeTypes& types) : types_(types) { types.are_for_player_ = true; }
    ForPlayer(const ForPlayer&) = delete;
    ForPlayer& operator=(const ForPlayer&) = delete;
    ~ForPlayer() { types_.are_for_player_ = false; }

   private:
    NodeTypes& types_;
  };

  /// Null if nothing bears the name, in whichever spelling of generic names.
  std::unique_ptr<ScriptNode> Create(std::string_view name) const;

  void VisitNames(auto&& visit) const {
    for (const auto& [name, maker] : makers_) visit(std::string_view(name));
  }

 private:
  NodeTypes() = default;

  struct Entry {
    Maker Make;
    bool IsForPlayer;
  };

  void AddMaker(std::string_view name, Maker maker, bool is_for_player = false);

  TextMap<Entry> makers_;
  bool are_for_player_ = false;
};

}  // namespace Pellix
