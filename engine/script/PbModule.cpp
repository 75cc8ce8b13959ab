/*
 * Compiles schema texts into a descriptor pool at run time, and encodes and decodes messages of
 * the types found there. `Schemas` holds the pool, the message factory and the texts already
 * loaded; the module's functions share one through a userdata that is their upvalue. A schema has
 * to be loaded before its messages can be used. Each encode or decode then builds its message in
 * an arena of its own.
 */
#include "engine/core/Protobuf.h"
#include "engine/script/Modules.h"
#include "engine/script/PbMessages.h"

#include <fmt/core.h>
#include <google/protobuf/compiler/parser.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/io/tokenizer.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>

#include <algorithm>

namespace Engine::ScriptModules {

namespace {

using namespace Lua;
namespace pb = google::protobuf;

/// Keeps the first complaint of the parser or of the pool.
struct FirstError final : pb::io::ErrorCollector, pb::DescriptorPool::ErrorCollector {
    void AddError(int line, pb::io::ColumnNumber column, const std::string& message) override {
        if (Text.empty())
            Text = fmt::format("{0}:{1}: {2}", line + 1, column + 1, message);
    }
    void AddError(const std::string&, const std::string& element, const pb::Message*, ErrorLocation,
                  const std::string& message) override {
        if (Text.empty())
            Text = fmt::format(" {0}: {1}", element, message);
    }

    std::string Text;
};

/// The schemas that the scripts of one state have loaded.
class Schemas {
public:
    /// Answers the text of an imported file, or nothing.
    using Importer = std::function<std::optional<std::string>(const std::string& fileName)>;

    /// The same text again changes nothing, under whatever name; another text under a name that is taken is an error.
    void Load(std::string_view text, std::string fileName, const Importer& import, std::vector<std::string> importers) {
        // Derived from the text, so the same unnamed text gets the same name again and counts as
        // loaded.
        if (fileName.empty())
            fileName = fmt::format("schema {0:x}", std::hash<std::string_view>{}(text));
        // `importers` is the chain from the first file down to this one, passed by value so that
        // sibling imports don't see each other. When a imports b and b imports a, the second a is
        // found in it.
        if (std::ranges::count(importers, fileName) > 0)
            throw ScriptError(fileName + " imports itself");
        if (importers.size() == MaxImportDepth)
            throw ScriptError("the imports of " + importers.front() + " are nested too deeply");
        importers.push_back(fileName);

        const auto known = m_NameByText.find(text);
        if (known != m_NameByText.end() && known->second == fileName)
            return;
        // A known text under a new name becomes an alias, because parsing it again would declare
        // its types twice in the pool.
        const pb::FileDescriptorProto file =
            known == m_NameByText.end() ? Parse(text, fileName) : Alias(known->second, fileName);
        // Imports are loaded first, depth first, because the pool builds a file only when those it
        // depends on are there.
        for (const std::string& needed : file.dependency()) {
            if (m_Pool.FindFileByName(needed))
                continue;
            const std::optional<std::string> neededText = import(needed);
            if (!neededText || neededText->empty())
                throw ScriptError(fmt::format("{0} imports {1}, which is missing", fileName, needed));
            Load(*neededText, needed, import, importers);
        }
        if (FirstError error; !m_Pool.BuildFileCollectingErrors(file, &error))
            throw ScriptError(fileName + ":" + error.Text);
        // Noted only after success. `emplace` keeps the first name, so an alias never replaces the
        // file that holds the declarations.
        m_NameByText.emplace(text, fileName);
    }

    /// Null when there is none.
    const pb::Descriptor* Find(std::string_view name) const {
        return m_Pool.FindMessageTypeByName(std::string(name.substr(name.starts_with('.') ? 1 : 0)));
    }

    pb::Message& New(std::string_view name, pb::Arena& arena) {
        const pb::Descriptor* type = Find(name);
        if (!type)
            throw ScriptError(fmt::format("no loaded schema has the message {0}", name));
        // The arena owns the message, so the reference ends with it.
        return *m_Factory.GetPrototype(type)->New(&arena);
    }

private:
    static constexpr std::size_t MaxImportDepth = 100;

    static pb::FileDescriptorProto Parse(std::string_view text, const std::string& fileName) {
        FirstError error;
        pb::io::ArrayInputStream stream(text.data(), static_cast<int>(text.size()));
        pb::io::Tokenizer tokens(&stream, &error);
        pb::compiler::Parser parser;
        parser.RecordErrorsTo(&error);
        pb::FileDescriptorProto file;
        file.set_name(fileName);
        // The tokenizer reports to the same collector, so its complaints count even if the parser
        // returns true.
        if (!parser.Parse(&tokens, &file) || !error.Text.empty())
            throw ScriptError(fileName + ":" + error.Text);
        return file;
    }

    /// A file that only passes on what the loaded one declares, so that either name can be imported.
    static pb::FileDescriptorProto Alias(const std::string& loadedName, const std::string& fileName) {
        pb::FileDescriptorProto file;
        file.set_name(fileName);
        file.add_dependency(loadedName);
        // The 0 is the index of the dependency just added. As it is public, files that import the
        // alias see the loaded file's types.
        file.add_public_dependency(0);
        return file;
    }

    std::map<std::string, std::string, std::less<>> m_NameByText;
    pb::DescriptorPool m_Pool;
    // Declared after the pool and so destroyed before it, because its prototypes use the pool's
    // descriptors.
    pb::DynamicMessageFactory m_Factory;
};

/// The content of the userdata that the module's functions share; empty once it is collected.
using SchemasOwner = std::unique_ptr<Schemas>;

Schemas& SchemasOf(lua_State* lua) {
    const SchemasOwner& owner = *static_cast<SchemasOwner*>(lua_touserdata(lua, lua_upvalueindex(1)));
    if (!owner)
        throw ScriptError("the state is closing");
    return *owner;
}

int ReleaseSchemas(lua_State* lua) {
    // Empties the pointer but leaves it valid, so that a function called later, as from another
    // finalizer, gets the error in `SchemasOf`.
    static_cast<SchemasOwner*>(lua_touserdata(lua, 1))->reset();
    return 0;
}

int Load(lua_State* lua) {
    lua_settop(lua, 3);
    const auto import = [lua](const std::string& fileName) -> std::optional<std::string> {
        if (lua_isnil(lua, 3))
            return std::nullopt;
        // Drops the result of the previous import, whose text was copied, so the stack doesn't
        // grow with each one.
        lua_settop(lua, 3);
        lua_pushvalue(lua, 3);
        PushText(lua, fileName);
        lua_call(lua, 1, 1);
        return lua_isstring(lua, -1) ? std::optional<std::string>(CheckText(lua, -1)) : std::nullopt;
    };
    SchemasOf(lua).Load(CheckText(lua, 1), luaL_optstring(lua, 2, ""), import, {});
    lua_pushboolean(lua, true);
    return 1;
}

int Encode(lua_State* lua) {
    luaL_checktype(lua, 2, LUA_TTABLE);
    lua_settop(lua, 2);
    pb::Arena arena;
    pb::Message& message = SchemasOf(lua).New(CheckText(lua, 1), arena);
    ReadMessage(lua, message);
    // The partial form doesn't fail when a required field has no value.
    PushText(lua, message.SerializePartialAsString());
    return 1;
}

int Decode(lua_State* lua) {
    const std::string_view bytes = CheckText(lua, 2);
    pb::Arena arena;
    pb::Message& message = SchemasOf(lua).New(CheckText(lua, 1), arena);
    if (!Protobuf::Parse(message, bytes))
        throw ScriptError(fmt::format("these {0} bytes are no {1}", bytes.size(), message.GetTypeName()));
    PushMessage(lua, message);
    return 1;
}

int FullName(lua_State* lua) {
    const pb::Descriptor* type = SchemasOf(lua).Find(CheckText(lua, 1));
    type ? PushText(lua, "." + type->full_name()) : lua_pushnil(lua);
    return 1;
}

} // namespace

int OpenPb(lua_State* lua) {
    const luaL_Reg functions[] = {{"load", Guarded<Load>},
                                  {"encode", Guarded<Encode>},
                                  {"decode", Guarded<Decode>},
                                  {"type", Guarded<FullName>},
                                  {}};
    lua_newtable(lua);
    // The empty owner exists before the metatable with `__gc` is set, so the finalizer finds a
    // valid pointer even if creating the schemas fails.
    auto* owner = new (lua_newuserdata(lua, sizeof(SchemasOwner))) SchemasOwner();
    lua_newtable(lua);
    lua_pushcfunction(lua, ReleaseSchemas);
    lua_setfield(lua, -2, "__gc");
    lua_setmetatable(lua, -2);
    *owner = std::make_unique<Schemas>();
    // Takes the userdata off the stack as the upvalue of all four functions, which leaves the
    // module table on top. The schemas live as long as one of the functions does.
    luaL_setfuncs(lua, functions, 1);
    return 1;
}

} // namespace Engine::ScriptModules
