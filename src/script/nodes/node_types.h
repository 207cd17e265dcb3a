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

  /// The program's node types. Tests may add their own.
  static NodeTypes& Get();
  NodeTypes(const NodeTypes&) = delete;
  NodeTypes& operator=(const NodeTypes&) = delete;

  /// Names must be unique. Constructors must not need services: the content builder makes nodes,
  /// too. `arguments` are for the constructor, where one class serves several names.
  template <class T>
  void Add(std::string_view name, auto... arguments) {
    AddMaker(name, [=] { return std::make_unique<T>(arguments...); });
  }
  /// Each function's name replaces "{0}" in the format.
  void AddFunctions(std::string_view name_format, std::span<const NodeFunction> functions);

  /// Nodes that are added while this exists act on the player's screen: in the server's simulation
  /// they preload nothing, and pass flows straight on to their first output.
  class ForPlayer {
   public:
    explicit ForPlayer(NodeTypes& types) : types_(types) { types.are_for_player_ = true; }
    ForPlayer(const ForPlayer&) = delete;
    ForPlayer& operator=(const ForPlayer&) = delete;
    ~ForPlayer() { types_.are_for_player_ = false; }

   private:
    NodeTypes& types_;
  };

  /// Null for an unknown name. Generic names may have any spelling that `GenericName` reads.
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
