#pragma once

#include <array>
#include <cstdint>

namespace Pellix {

class ScriptNode;

/// A call into a node, for as long as it lasts. Calls are followed from script to script, to find
/// those that call themselves without end: by nesting too deep, or by far too many ways.
class NestedCall {
 public:
  enum Kind { Flow, Read };

  /// Of each kind.
  static constexpr int MAX_DEPTH = 1000;
  /// That one call from outside may lead to.
  static constexpr uint32_t MAX_COUNT = 1'000'000;

  NestedCall(Kind kind, ScriptNode& node) : kind_(kind) {
    const int depth = GetDepth();
    if (depth == 0) first_number_ = last_number_;
    open_[depth] = {&node, ++last_number_};
    depths_[kind]++;
  }
  NestedCall(const NestedCall&) = delete;
  NestedCall& operator=(const NestedCall&) = delete;
  ~NestedCall() { depths_[kind_]--; }

  /// False if the call must not be made. The script that is to blame has been ended then, which
  /// need not be the one that is called.
  [[nodiscard]] bool IsAllowed() const {
    if (depths_[kind_] < MAX_DEPTH && last_number_ - first_number_ < MAX_COUNT) return true;
    EndEndlessScript();
    return false;
  }

 private:
  struct OpenCall {
    ScriptNode* Node;
    uint32_t Number;
  };

  static int GetDepth() { return depths_[Flow] + depths_[Read]; }
  static void EndEndlessScript();

  static inline std::array<OpenCall, 2 * MAX_DEPTH> open_;  // The outermost first.
  static inline std::array<int, 2> depths_;
  // Calls are numbered as they begin, round and round.
  static inline uint32_t first_number_ = 0;
  static inline uint32_t last_number_ = 0;

  Kind kind_;
};

}  // namespace Pellix
