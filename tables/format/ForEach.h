#pragma once

/// `macro(item)` for each of the further arguments, of which there may be 40.
#define TABLE_FOR_EACH(macro, ...) TABLE_RESCAN_40(TABLE_FOR_EACH_STEP(macro, __VA_ARGS__))

// A macro can't call itself, so each step leaves the next one to the following scan.
#define TABLE_FOR_EACH_STEP(macro, item, ...)                                                                          \
    macro(item) __VA_OPT__(TABLE_FOR_EACH_AGAIN TABLE_PARENTHESES(macro, __VA_ARGS__))
#define TABLE_FOR_EACH_AGAIN() TABLE_FOR_EACH_STEP
#define TABLE_PARENTHESES ()
#define TABLE_RESCAN_40(...) TABLE_RESCAN_13(TABLE_RESCAN_13(TABLE_RESCAN_13(__VA_ARGS__)))
#define TABLE_RESCAN_13(...) TABLE_RESCAN_4(TABLE_RESCAN_4(TABLE_RESCAN_4(__VA_ARGS__)))
#define TABLE_RESCAN_4(...) TABLE_RESCAN_1(TABLE_RESCAN_1(TABLE_RESCAN_1(__VA_ARGS__)))
#define TABLE_RESCAN_1(...) __VA_ARGS__
