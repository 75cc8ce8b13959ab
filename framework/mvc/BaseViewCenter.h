#pragma once

#include "engine/scene/SceneObject.h"
#include "framework/core/IView.h"

namespace LumoFramework {

class BaseCommandChannel;

/// The directory of live views, one for each class name. Views enter and leave through `AddViewSignal` and
/// `RemoveViewSignal`.
class BaseViewCenter : public Engine::Object {
public:
    static void Describe(Engine::TypeBuilder<BaseViewCenter>& type);

    BaseViewCenter(BaseCommandChannel& channel, Engine::SceneObject* rootDisplay)
        : m_Channel(channel), m_RootDisplay(rootDisplay) {}

    virtual void Init() {}
    /// Replaces the view of the same class name.
    virtual void AddView(IView* view);
    /// Removes whichever view is kept under this one's class name.
    virtual void RemoveView(IView* view);
    /// The view of that class name, else the first that derives from or implements the type, else null.
    virtual IView* GetView(const Engine::Type& type) const;
    template <class T>
    T* GetView() const {
        return dynamic_cast<T*>(GetView(Engine::TypeOf<T>()));
    }

    BaseCommandChannel& Channel() const { return m_Channel; }
    Engine::SceneObject* RootDisplay() const { return m_RootDisplay.Get(); }

protected:
    BaseCommandChannel& m_Channel;
    Engine::Handle<Engine::SceneObject> m_RootDisplay;

private:
    struct Entry {
        std::string_view ClassName;
        Engine::Handle<Engine::Object> View;
    };

    std::vector<Entry> m_Views;
};

} // namespace LumoFramework
