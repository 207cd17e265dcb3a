#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Pellix {

/// Finds any number of patterns in one pass over a text (after Aho and Corasick). It compares
/// bytes, so upper and lower case differ. Fill it, then `Build` it once, then search.
template <class Value = std::string>
class Trie {
 public:
  Trie() : nodes_(1) {}

  /// An empty pattern is never found.
  void Add(std::string_view word, Value value) {
    uint32_t node = ROOT;
    for (const char c : word) {
      uint32_t child = GetChild(node, c);
      if (child == ROOT) {
        child = static_cast<uint32_t>(nodes_.size());
        nodes_.emplace_back();
        auto& children = nodes_[node].Children;
        children.insert(std::ranges::upper_bound(children, c, {}, &Edge::Symbol), {c, child});
      }
      node = child;
    }
    nodes_[node].Values.push_back(std::move(value));
  }
  /// Adds each word with itself as the value.
  void Add(const std::vector<std::string>& words) {
    for (const std::string& word : words) Add(word, word);
  }

  /// Computes where the search continues when a text leaves the path of a pattern.
  void Build() {
    std::vector<uint32_t> queue = {ROOT};
    for (size_t i = 0; i < queue.size(); i++) {
      const uint32_t parent = queue[i];
      for (const auto [symbol, child] : nodes_[parent].Children) {
        const uint32_t fail = parent == ROOT ? ROOT : Step(nodes_[parent].Fail, symbol);
        nodes_[child].Fail = fail;
        nodes_[child].NextMatch = nodes_[fail].Values.empty() ? nodes_[fail].NextMatch : fail;
        queue.push_back(child);
      }
    }
  }

  /// Calls `visit` with the pattern's value for each match, ordered by where matches end; of those
  /// that end together, the longest comes first. Stops and returns true once `visit` returns true.
  bool Find(std::string_view text, auto&& visit) const {
    uint32_t state = ROOT;
    for (const char c : text) {
      state = Step(state, c);
      for (uint32_t node = state; node != ROOT; node = nodes_[node].NextMatch) {
        for (const Value& value : nodes_[node].Values) {
          if (visit(value)) return true;
        }
      }
    }
    return false;
  }
  bool IsAnyIn(std::string_view text) const {
    return Find(text, [](const Value&) { return true; });
  }

 private:
  /// No edge leads to the root, so its index also means "no node".
  static constexpr uint32_t ROOT = 0;

  struct Edge {
    char Symbol;
    uint32_t Child;
  };
  struct Node {
    std::vector<Edge> Children;
    std::vector<Value> Values;
    /// The node for the longest proper suffix of this node's text that also begins a pattern.
    uint32_t Fail = ROOT;
    /// The next node along the `Fail` links that has values.
    uint32_t NextMatch = ROOT;
  };

  uint32_t GetChild(uint32_t node, char symbol) const {
    const auto& children = nodes_[node].Children;
    const auto found = std::ranges::lower_bound(children, symbol, {}, &Edge::Symbol);
    return found != children.end() && found->Symbol == symbol ? found->Child : ROOT;
  }
  uint32_t Step(uint32_t state, char symbol) const {
    while (true) {
      const uint32_t child = GetChild(state, symbol);
      if (child != ROOT || state == ROOT) return child;
      state = nodes_[state].Fail;
    }
  }

  std::vector<Node> nodes_;
};

}  // namespace Pellix
