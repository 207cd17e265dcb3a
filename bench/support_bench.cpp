/*
 * Measures formulas and text hashes against plain C++ loops and arithmetic of a similar kind.
 * Battle supplies the values that the formula reads, and GetModel the long text that is hashed.
 * RunExpression plays two parts: it is compared with plain code, and is itself the measure for
 * formulas that are passed as text.
 */
#include <array>
#include <string>

#include "compare.h"
#include "platform/text/text.h"
#include "shared_support/formula/evaluator.h"
#include "shared_support/hashes.h"

namespace Pellix {
namespace {

using namespace Portway;

struct Attacker {
  // Without inlining, the plain code also pays for a real call.
  [[gnu::noinline]] int32_t GetWeaponRating() const { return WeaponRating; }
  static std::span<const FormulaMethod> GetFormulaMethods() {
    // Static, since the returned span only refers to the table.
    static constexpr FormulaMethod kMethods[] = {
        FormulaMethod::Of<&Attacker::GetWeaponRating>("getSourceWeaponRating")};
    return kMethods;
  }

  int32_t WeaponRating = 480;
};

struct Battle {
  Battle() {
    Context["const"]["baseDamageRating"] = BaseDamageRating;
    // The context gets the address of a member, so a Battle must stay where it was built.
    Context["entity"] = &Source;
    // Lets the object's address escape. Together with ClobberMemory in RunPlainCode, this makes
    // the compiler load the ratings anew instead of folding 250 * 480 / 100 into 1200.
    benchmark::DoNotOptimize(this);
  }

  int32_t BaseDamageRating = 250;
  Attacker Source;
  FormulaVariable Context;
};

constexpr std::string_view kFormula =
    "const.baseDamageRating * entity.getSourceWeaponRating->() / 100";

void RunExpression(benchmark::State& state) {
  const Battle battle;
  // Made once, ahead of the loop, so only the evaluation is timed. EvaluateText passes the text
  // each time instead.
  Expression expression(kFormula, &battle.Context);
  for ([[maybe_unused]] const auto _ : state) {
    benchmark::DoNotOptimize(expression.Evaluate().Number);
  }
}

void EvaluateText(benchmark::State& state) {
  const Battle battle;
  Evaluator evaluator(battle.Context);
  for ([[maybe_unused]] const auto _ : state) {
    benchmark::DoNotOptimize(evaluator.EvaluateInt(kFormula));
  }
}

void RunPlainCode(benchmark::State& state) {
  const Battle battle;
  for ([[maybe_unused]] const auto _ : state) {
    benchmark::ClobberMemory();
    benchmark::DoNotOptimize(battle.BaseDamageRating * battle.Source.GetWeaponRating() / 100);
  }
}

/// About 100 KB of text, like the JSON of a player's model.
const std::string& GetModel() {
  static const std::string kModel = [] {
    std::string model = "{";
    for (int i = 0; i < 2000; i++) {
      // The last letter of the name lies outside ASCII: two bytes in UTF-8, but one unit in
      // UTF-16.
      model += "\"character_" + std::to_string(i) + "\": {\"xp\": " + std::to_string(i * 7919) +
               ", \"name\": \"Zo\u00EB\"}, ";
    }
    return model + "}";
  }();
  return kModel;
}

void HashModel(benchmark::State& state) {
  for ([[maybe_unused]] const auto _ : state) {
    benchmark::DoNotOptimize(SharedUtils::PlayerModelHash(GetModel()));
  }
}

void MultiplyUnits(benchmark::State& state) {
  // Converted before the loop, so the baseline doesn't pay for it.
  const std::u16string units = Text::ToUtf16(GetModel());
  std::array<uint32_t, 256> factors;
  // The factors are odd, from 3 to 513. A product of odd numbers stays odd when it wraps around,
  // so the hash can't sink to 0 and stay there.
  for (uint32_t i = 0; i < factors.size(); i++) factors[i] = 2 * i + 3;
  for ([[maybe_unused]] const auto _ : state) {
    uint32_t hash = 1;
    for (const char16_t unit : units) {
      if (unit > ' ') hash *= factors[unit & 0xFF];
    }
    benchmark::DoNotOptimize(hash);
  }
}

void HashText(benchmark::State& state) {
  for ([[maybe_unused]] const auto _ : state) {
    benchmark::DoNotOptimize(SharedUtils::StringHash(GetModel()));
  }
}

void AddUnits(benchmark::State& state) {
  const std::u16string units = Text::ToUtf16(GetModel());
  for ([[maybe_unused]] const auto _ : state) {
    uint32_t hash = 0;
    // Wraps around at 32 bits, as unsigned numbers do. The units of "ab" give 97 * 31 + 98 = 3105.
    for (const char16_t unit : units) hash = hash * 31 + unit;
    benchmark::DoNotOptimize(hash);
  }
}

}  // namespace

void RegisterSupportBenchmarks() {
  Compare("a formula", RunExpression, "the same expression in C++", RunPlainCode);
  Compare("formula found by its text", EvaluateText, "that formula", RunExpression);
  Compare("checksum of a player's model", HashModel, "the product of 16-bit units", MultiplyUnits);
  Compare("text hash", HashText, "the sum of 16-bit units", AddUnits);
}

}  // namespace Pellix
