#pragma once

namespace Engine {

/// The one `T` of the process, made on first use and never destroyed, so that the order in which statics end at exit
/// can't matter.
template <class T>
T& Immortal() {
    static T* const instance = new T;
    return *instance;
}

} // namespace Engine
