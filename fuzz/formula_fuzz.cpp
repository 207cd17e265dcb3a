#include <cstdio>
#include <cstdlib>

#include "fuzz.h"
#include "testing/formula_check.h"

/// No text may crash the evaluator, and each must give the same result twice.
void Pellix::Fuzz(ByteView input) {
  static Portway::FormulaCheck check;
  const std::string_view formula = AsText(input);
  const std::string first = check.Run(formula);
  const std::string second = check.Run(formula);
  if (first == second) return;
  std::fprintf(stderr, "first: %s\nthen: %s\n", first.c_str(), second.c_str());
  std::abort();
}
