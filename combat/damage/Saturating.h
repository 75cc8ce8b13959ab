#pragma once

#include <cstdint>
#include <limits>

// Arithmetic for damage and health, which stops at the ends of the range instead of changing sign.

inline std::int64_t SaturatingProduct(std::int64_t a, std::int64_t b) {
    using Limits = std::numeric_limits<std::int64_t>;
    std::int64_t product = 0;
    if (__builtin_mul_overflow(a, b, &product))
        return (a < 0) == (b < 0) ? Limits::max() : Limits::min();
    return product;
}

inline std::int64_t SaturatingSum(std::int64_t a, std::int64_t b) {
    using Limits = std::numeric_limits<std::int64_t>;
    std::int64_t sum = 0;
    if (__builtin_add_overflow(a, b, &sum))
        return b > 0 ? Limits::max() : Limits::min();
    return sum;
}
