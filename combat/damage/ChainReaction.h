#pragma once

/// Hits are rebounded and shared, and passive skills fire one another: each such event runs inside the one that has set
/// it off. Of a few that set off two each, a limit on the depth alone would make millions, so all that happen inside
/// the outermost one are counted as well. Each makes one of these for as long as it runs.
class ChainReaction {
public:
    ChainReaction() { ++s_Depth, ++s_Events; }
    ChainReaction(const ChainReaction&) = delete;
    ~ChainReaction() {
        if (--s_Depth == 0)
            s_Events = 0;
    }

    /// Whether the event that runs, if one does, may set off another.
    static bool MayGoOn() { return s_Depth <= MostDepth && s_Events <= MostEvents; }

private:
    static constexpr int MostDepth = 32;
    static constexpr int MostEvents = 200;

    static inline int s_Depth = 0;
    static inline int s_Events = 0;
};
