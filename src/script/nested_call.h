#pragma once

#include <array>
#include <cstdint>

namespace Pellix {

class ScriptNode;

/// Exists while a node is being called. Counts nested calls, also from script to script: too deep
/// or too many calls reveal an endless script.
class NestedCall {
 public:
  enum Kind { Flow, Read };

  /// Calls of one kind are too deep once this many are nested.
  static constexpr int MAX_DEPTH = 1000;
  /// Calls are too many once this many follow from one outermost call.
  static constexpr int64_t MAX_COUNT = 1'000'000;

  NestedCall(Kind kind, ScriptNode& node)
      : kind_(kind), number_(++last_number_), node_(node), outer_(innermost_) {
    if (!outer_) end_ = number_ + MAX_COUNT;
    depths_[kind]++;
    innermost_ = this;
  }
  NestedCall(const NestedCall&) = delete;
  NestedCall& operator=(const NestedCall&) = delete;
  ~NestedCall() {
    depths_[kind_]--;
    innermost_ = outer_;
  }

  /// False if the call must not be made. The endless script, which need not be the called one, has
  /// then been disabled.
  [[nodiscard]] bool IsAllowed() const {
    if (depths_[kind_] < MAX_DEPTH && number_ < end_) return true;
    EndEndlessScript();
    return false;
  }

 private:
  static void EndEndlessScript();

  static inline const NestedCall* innermost_ = nullptr;
  static inline std::array<int, 2> depths_ = {};
  static inline int64_t last_number_ = 0;
  static inline int64_t end_ = 0;  // The first `number_` beyond the limit.

  Kind kind_;
  int64_t number_;
  ScriptNode& node_;
  const NestedCall* outer_;
};

}  // namespace Pellix
