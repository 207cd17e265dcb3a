#pragma once

#include <iterator>
#include <string_view>

#include "platform/enum_table.h"

namespace Portway {

PELLIX_ENUM(TokenType, Unknown, OperatorUnary, OperatorBinary, Boolean, Integer, Object,
            ParametersList, Parenthesis);

PELLIX_ENUM(OperatorType, Plus, Minus, Increment, Decrement, Dereference, Multiplication, Division,
            Remainder, Addition, Subtraction, And, Or, Eq, Ne, Gt, Lt, Ge, Le, Not, Comma, Call,
            OpenParen, CloseParen);

struct Operator {
  std::string_view Symbol;
  TokenType Type;
  int Group;  // Group 1 is applied first. Parentheses have none.
};

/// By `OperatorType`.
constexpr Operator kOperators[] = {
    {"+", TokenType::OperatorUnary, 3},   {"-", TokenType::OperatorUnary, 3},
    {"++", TokenType::OperatorUnary, 3},  {"--", TokenType::OperatorUnary, 3},
    {".", TokenType::OperatorBinary, 1},  {"*", TokenType::OperatorBinary, 4},
    {"/", TokenType::OperatorBinary, 4},  {"%", TokenType::OperatorBinary, 4},
    {"+", TokenType::OperatorBinary, 5},  {"-", TokenType::OperatorBinary, 5},
    {"&&", TokenType::OperatorBinary, 8}, {"||", TokenType::OperatorBinary, 9},
    {"==", TokenType::OperatorBinary, 7}, {"!=", TokenType::OperatorBinary, 7},
    {">", TokenType::OperatorBinary, 6},  {"<", TokenType::OperatorBinary, 6},
    {">=", TokenType::OperatorBinary, 6}, {"<=", TokenType::OperatorBinary, 6},
    {"!", TokenType::OperatorUnary, 3},   {",", TokenType::OperatorBinary, 10},
    {"->", TokenType::OperatorBinary, 2}, {"(", TokenType::Parenthesis, 0},
    {")", TokenType::Parenthesis, 0},
};
constexpr int kLastGroup = 10;
static_assert(std::size(kOperators) == Pellix::EnumTable<OperatorType>::GetNames().size());

constexpr const Operator& GetOperator(OperatorType type) {
  return kOperators[static_cast<size_t>(type)];
}

}  // namespace Portway
