#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "shared_support/formula/expression.h"

namespace Portway {

/// Runs formulas in a sample context, and describes each run: first the functions that the formula
/// called, then its result or error, as in "Integer 5" or "half(4) Integer 2".
class FormulaCheck {
 public:
  FormulaCheck();

  /// If the formula is that of the last call, its parsed form is used again.
  std::string Run(std::string_view formula);

 private:
  /// The object that formulas call "it".
  struct Sample {
    int32_t GetSize() const;
    bool IsHot() const;
    int32_t Halve(int32_t number) const;
    int32_t Count(bool first, int32_t second) const;
    int32_t Fail() const;
    static std::span<const FormulaMethod> GetFormulaMethods();

    std::string* Calls;
  };

  FormulaVariable context_;
  std::string calls_;
  Sample sample_{&calls_};
  std::string formula_;
  std::optional<Expression> expression_;
};

}  // namespace Portway
