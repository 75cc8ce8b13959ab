#pragma once

#include <optional>
#include <string_view>

namespace LumoFramework {

/// Reads a UTF-8 text line by line, without its byte-order mark. A line feed, a carriage return or both end a line.
class TextLines {
public:
    explicit TextLines(std::string_view text) : m_Rest(text.substr(text.starts_with("\xEF\xBB\xBF") ? 3 : 0)) {}

    /// Nothing at the end of the text.
    std::optional<std::string_view> Next() {
        if (m_Rest.empty())
            return std::nullopt;
        const std::string_view line = m_Rest.substr(0, m_Rest.find_first_of("\r\n"));
        m_Rest.remove_prefix(line.size());
        m_Rest.remove_prefix(m_Rest.starts_with("\r\n") ? 2 : !m_Rest.empty());
        return line;
    }

private:
    std::string_view m_Rest;
};

} // namespace LumoFramework
