#pragma once

#include "engine/core/Convert.h"
#include "engine/script/ScriptReference.h"

namespace Engine {

/// A script function held by C++.
class ScriptFunction final : public ScriptReference {
public:
    using ScriptReference::ScriptReference;

    bool IsFunction() const override { return true; }

    /// A protected call that answers the first result. A script's error is thrown as `ScriptError`.
    template <class... Arguments>
    Value Call(const Arguments&... arguments) const {
        const std::array<Value, sizeof...(Arguments)> values{ToValue(arguments)...};
        return Invoke(values);
    }
};

using ScriptFunctionPtr = std::shared_ptr<ScriptFunction>;

} // namespace Engine
