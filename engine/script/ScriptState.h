#pragma once

#include "engine/script/ScriptFileReader.h"
#include "engine/script/ScriptFunction.h"
#include "engine/script/ScriptTable.h"

struct lua_State;

namespace Engine {

class Component;

/// One Lua 5.1 state. Every call into it is protected, and a script's error is thrown as `ScriptError`. Main thread
/// only. Destroying it from inside a script is fine: the running call ends first.
///
/// What scripts see:
///
///     Engine.Vec3.New(1, 2, 3) * 2        a registered class stands under its full name; statics with "."
///     door:Open(); door.Speed = 2         methods with ":", fields and properties as fields, those of bases too
///     Door.New(), Door()                  creation without arguments (not of components)
///     object:GetComponent(Door)           a class stands for its type
///     list[0], list[0] = item             of a class that describes the methods "[]" and "[]="
///     a == b, seen[a]                     an object is the same value each time it arrives
///     IsNull(door)                        true for nil and for an object that is gone
///     Ticks.Frame:Add(f), :Remove(f)      f(deltaTime) in each frame; `Ticks.Late` and `Ticks.Fixed` likewise
///     r = Routine.Start(f, ...)           f may call Routine.NextFrame() and Routine.Wait(seconds [, unscaled]);
///                                         Routine.Stop(r)
///     require, dofile, loadfile           read through the file reader; `print` writes to the log
///
/// Byte arrays are strings, lists are arrays from 1, and integers beyond 2^53 are decimal texts. Vectors and colours
/// are copies: `transform.Position.x = 1` changes nothing.
///
/// An object that is gone crosses as nil and none: as an argument, a result, a field or a list's item. Only a script's
/// own variable can't turn nil, so `if door then` still holds there: ask `IsNull`. Using such an object is an error,
/// and it equals every other that is gone.
class ScriptState {
public:
    /// Opens a module: leaves its table on the stack.
    using ModuleOpener = int (*)(lua_State*);

    explicit ScriptState(std::shared_ptr<ScriptFileReader> reader);
    ScriptState(const ScriptState&) = delete;
    ~ScriptState();

    /// Opens a module (Modules.h) now, so that `require` finds it loaded.
    void OpenModule(const char* name, ModuleOpener open);
    /// Has it opened when a script first requires it.
    void PreloadModule(const char* name, ModuleOpener open);

    /// Shows scripts the registered classes, also those that are registered later.
    void PublishClasses();
    /// Gives scripts `Routine`. Their routines run on `owner`, and end with it.
    void EnableRoutines(Component& owner);
    /// Gives scripts `Ticks`, which a `ScriptLooper` drives.
    void Start();

    /// Runs a script and answers its first result.
    Value DoFile(std::string_view fileName);
    Value DoString(std::string_view source, std::string_view chunkName = "script");

    /// The global of that name; dots reach into tables. None when there is none.
    Value GetGlobal(std::string_view dottedName) const;
    /// Null when there is none, or it is something else.
    ScriptFunctionPtr GetFunction(std::string_view dottedName) const;
    ScriptTablePtr GetTable(std::string_view dottedName) const;
    void SetGlobal(std::string_view name, const Value& value);

    /// A full collection.
    void Collect();

private:
    std::shared_ptr<Lua::Machine> m_Machine;
};

} // namespace Engine
