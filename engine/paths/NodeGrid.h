#pragma once

#include <glm/vec2.hpp>

#include <array>
#include <cstdint>
#include <vector>

namespace Engine {

/// A rectangle of open and closed nodes, with the tables that make searching it quick. It knows nothing of the world:
/// x and y count nodes. A way leads to the eight neighbours of a node, but never diagonally past a closed one.
class NodeGrid {
public:
    using Node = glm::ivec2;

    /// Jump lengths are 16 bits wide.
    static constexpr int MaxSide = 4096;

    /// All nodes become closed. Then come `Open` and `Erode`, and `Prepare` before any question.
    void Reset(int width, int depth);
    void Open(Node node);
    /// Closes every node that shares a side with a closed one or the border.
    void Erode();
    void Prepare();

    int Width() const { return m_Width; }
    int Depth() const { return m_Depth; }
    bool HasOpenNodes() const { return m_AreaCount > 0; }
    /// Nodes that a way joins have the same number; 0 for a closed one and outside the grid.
    int AreaOf(Node node) const { return Contains(node) ? m_Areas[Index(node)] : 0; }
    bool IsOpen(Node node) const { return AreaOf(node) != 0; }

    /// The open node nearest to a node of the grid, in constant time. There must be one.
    Node NearestOpen(Node node) const;
    Node NearestInArea(Node node, int area) const;

    /// Whether the line between the centres of two nodes of the grid touches only open ones.
    bool IsClear(Node from, Node to) const;
    /// Replaces `corners` by those of a short way between two nodes of one area, both included, with a clear line from
    /// each to the next.
    void FindWay(Node from, Node to, std::vector<Node>& corners);

private:
    /// What one search knows of a node.
    struct Visit {
        std::uint32_t Search = 0;
        float Cost = 0;
        int Parent = 0;
        /// The direction in which it was reached; -1 for the start.
        int Arrival = 0;
    };
    struct Candidate {
        float Estimate;
        float Cost;
        int Index;

        /// The best is the greatest. The order is total, so that every library's heap gives the same way.
        bool operator<(const Candidate& other) const {
            return Estimate != other.Estimate ? Estimate > other.Estimate : Index > other.Index;
        }
    };

    // A rim of closed nodes lies round the grid, so that no step needs a range check.
    int Stride() const { return m_Width + 2; }
    int Index(Node node) const { return (node.y + 1) * Stride() + node.x + 1; }
    Node NodeAt(int index) const { return {index % Stride() - 1, index / Stride() - 1}; }
    int Offset(int direction) const;
    bool Contains(Node node) const { return node.x >= 0 && node.x < m_Width && node.y >= 0 && node.y < m_Depth; }

    void NumberAreas();
    void FindNearestOpen();
    void MeasureJumps(int direction);
    void Search(Node from, Node to);
    void Expand(int index, Node goal);
    void PullTaut(std::vector<Node>& corners) const;

    int m_Width = 0;
    int m_Depth = 0;
    int m_AreaCount = 0;
    std::vector<std::uint8_t> m_Open;
    std::vector<int> m_Areas;
    std::vector<int> m_Nearest;
    /// For each direction: above 0, the steps to the next node at which a shortest way may turn; else minus the steps
    /// that can be taken before a closed node.
    std::vector<std::array<std::int16_t, 8>> m_Jumps;

    std::uint32_t m_Search = 0;
    std::vector<Visit> m_Visits;
    std::vector<Candidate> m_Candidates;
};

} // namespace Engine
