#pragma once

/// `PELLIX_FOR_EACH(macro, a, b, c)` gives `macro(a) macro(b) macro(c)`: for lists whose entries
/// are needed both as identifiers and as texts. Up to 432 entries.
#define PELLIX_FOR_EACH(macro, ...) \
  __VA_OPT__(PELLIX_EXPAND(PELLIX_FOR_EACH_STEP(macro, __VA_ARGS__)))

// The preprocessor doesn't expand a macro within itself, so the `PELLIX_EXPAND` macros make it scan
// the result repeatedly. Each scan takes time for everything expanded so far, so there are few, and
// each handles eight entries.
#define PELLIX_EXPAND(...) \
  PELLIX_EXPAND3(PELLIX_EXPAND3(PELLIX_EXPAND3(PELLIX_EXPAND3(__VA_ARGS__))))
#define PELLIX_EXPAND3(...) \
  PELLIX_EXPAND2(PELLIX_EXPAND2(PELLIX_EXPAND2(PELLIX_EXPAND2(__VA_ARGS__))))
#define PELLIX_EXPAND2(...) PELLIX_EXPAND1(PELLIX_EXPAND1(__VA_ARGS__))
#define PELLIX_EXPAND1(...) __VA_ARGS__

#define PELLIX_PARENTHESES ()
#define PELLIX_FOR_EACH_STEP(macro, entry, ...) \
  macro(entry) __VA_OPT__(PELLIX_FOR_EACH_2(macro, __VA_ARGS__))
#define PELLIX_FOR_EACH_2(macro, entry, ...) \
  macro(entry) __VA_OPT__(PELLIX_FOR_EACH_3(macro, __VA_ARGS__))
#define PELLIX_FOR_EACH_3(macro, entry, ...) \
  macro(entry) __VA_OPT__(PELLIX_FOR_EACH_4(macro, __VA_ARGS__))
#define PELLIX_FOR_EACH_4(macro, entry, ...) \
  macro(entry) __VA_OPT__(PELLIX_FOR_EACH_5(macro, __VA_ARGS__))
#define PELLIX_FOR_EACH_5(macro, entry, ...) \
  macro(entry) __VA_OPT__(PELLIX_FOR_EACH_6(macro, __VA_ARGS__))
#define PELLIX_FOR_EACH_6(macro, entry, ...) \
  macro(entry) __VA_OPT__(PELLIX_FOR_EACH_7(macro, __VA_ARGS__))
#define PELLIX_FOR_EACH_7(macro, entry, ...) \
  macro(entry) __VA_OPT__(PELLIX_FOR_EACH_8(macro, __VA_ARGS__))
#define PELLIX_FOR_EACH_8(macro, entry, ...) \
  macro(entry) __VA_OPT__(PELLIX_FOR_EACH_AGAIN PELLIX_PARENTHESES(macro, __VA_ARGS__))
#define PELLIX_FOR_EACH_AGAIN() PELLIX_FOR_EACH_STEP
