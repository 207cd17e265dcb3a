/*
 * Defines the token types and operators of formulas, with the symbol, kind and precedence of each
 * operator in one table. The tokenizer finds operators by their symbols, and the compiler then
 * applies them group by group. The value of an `OperatorType` is its index in the table.
 */
#pragma once

#include <algorithm>
#include <array>
#include <string_view>

#include "platform/text/enum_table.h"

namespace Portway {

PELLIX_ENUM(TokenType, Unknown, OperatorUnary, OperatorBinary, Boolean, Integer, Object,
            ParametersList, Parenthesis);

PELLIX_ENUM(OperatorType, Plus, Minus, Increment, Decrement, Dereference, Multiplication, Division,
            Remainder, Addition, Subtraction, And, Or, Eq, Ne, Gt, Lt, Ge, Le, Not, Comma, Call,
            OpenParen, CloseParen);

struct Operator {
  OperatorType Type;
  std::string_view Symbol;
  TokenType Kind;
  int Group;  // Group 1 is applied first. Parentheses have none.
};

// Where two operators share a symbol, the binary one must come later, because the tokenizer's
// table keeps the last entry. In "1+2*3", group 4 joins 2 and 3 before group 5 adds 1.
constexpr auto kOperators = [] {
  using enum OperatorType;
  using enum TokenType;
  return std::to_array<Operator>({
      {Plus, "+", OperatorUnary, 3},         {Minus, "-", OperatorUnary, 3},
      {Increment, "++", OperatorUnary, 3},   {Decrement, "--", OperatorUnary, 3},
      {Dereference, ".", OperatorBinary, 1}, {Multiplication, "*", OperatorBinary, 4},
      {Division, "/", OperatorBinary, 4},    {Remainder, "%", OperatorBinary, 4},
      {Addition, "+", OperatorBinary, 5},    {Subtraction, "-", OperatorBinary, 5},
      {And, "&&", OperatorBinary, 8},        {Or, "||", OperatorBinary, 9},
      {Eq, "==", OperatorBinary, 7},         {Ne, "!=", OperatorBinary, 7},
      {Gt, ">", OperatorBinary, 6},          {Lt, "<", OperatorBinary, 6},
      {Ge, ">=", OperatorBinary, 6},         {Le, "<=", OperatorBinary, 6},
      {Not, "!", OperatorUnary, 3},          {Comma, ",", OperatorBinary, 10},
      {Call, "->", OperatorBinary, 2},       {OpenParen, "(", Parenthesis, 0},
      {CloseParen, ")", Parenthesis, 0},
  });
}();
// Must be the highest group in the table, since operators above it would not be applied.
constexpr int kLastGroup = 10;
static_assert(std::ranges::equal(kOperators, Pellix::EnumTable<OperatorType>::GetValues(), {},
                                 &Operator::Type));

constexpr const Operator& GetOperator(OperatorType type) {
  return kOperators[static_cast<size_t>(type)];
}

}  // namespace Portway
