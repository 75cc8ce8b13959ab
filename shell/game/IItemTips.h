#pragma once

#include <string>
#include <vector>

/// What the functions for scripts need of the item tips. Implemented by the panel "prefab_UIGetItemTips".
class IItemTips {
public:
    virtual void InsertItemTips(const std::vector<std::string>& entries) = 0;

protected:
    ~IItemTips() = default;
};
