#pragma once

#include "engine/platform/Android.h"
#include "engine/platform/StandIn.h"

namespace Engine {

/// A stand-in that is reached through the Android bridge, from the main thread. Any of its methods can be told to
/// fail, by its name: it then throws `Android::Error`.
class AndroidStandIn : public StandIn {
public:
    /// Null for a class that it doesn't have.
    Android::InstancePtr FindClass(std::string_view name) const;

protected:
    /// An object whose methods are recorded. Of those that are only `noted`, that is all.
    Android::InstancePtr MakeObject(std::string className, std::initializer_list<const char*> noted,
                                    Android::MethodTable methods);
    void AddClass(std::string className, std::initializer_list<const char*> noted, Android::MethodTable methods);

private:
    std::vector<Android::InstancePtr> m_Classes;
};

} // namespace Engine
