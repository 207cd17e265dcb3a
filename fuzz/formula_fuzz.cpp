#include <cstdio>
#include <cstdlib>

#include "fuzz.h"
#include "testing/formula_check.h"

/// Whatever the text, the compiled formula does what the language says.
void Pellix::Fuzz(ByteView input) {
  static Portway::FormulaCheck check;
  const std::string_view formula = AsText(input);
  const std::string compiled = check.RunCompiled(formula);
  const std::string direct = check.RunDirectly(formula);
  if (compiled == direct) return;
  std::fprintf(stderr, "compiled: %s\ndirectly: %s\n", compiled.c_str(), direct.c_str());
  std::abort();
}
