#pragma once

#include <cstdint>

/// Tells whether a bullet is still in the use in which this was made. A hit runs listeners that may end the bullet, and
/// even start the same pooled object again, so code that goes on after a hit asks this first:
///
///     const Flight flight = ThisFlight();
///     DamageTarget(victim);
///     if (flight.IsOver())
///         return;
class Flight {
public:
    /// `counter` is the bullet's, and changes when it starts and when it ends.
    explicit Flight(const std::uint32_t& counter) : m_Counter(counter), m_Value(counter) {}

    bool IsOver() const { return m_Counter != m_Value; }

private:
    const std::uint32_t& m_Counter;
    std::uint32_t m_Value;
};
