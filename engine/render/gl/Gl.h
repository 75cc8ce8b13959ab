#pragma once

#include "engine/core/Math.h"

#include <epoxy/gl.h>

#include <span>
#include <string>
#include <utility>

/// Owners of OpenGL's objects. All need the context, also to end.
namespace Engine::Gl {

/// Whether the processor does the drawing.
bool IsSoftware();

enum class Kind { Buffer, VertexArray, Texture, Sampler, Framebuffer, Renderbuffer, Program };

GLuint Create(Kind kind);
void Delete(Kind kind, GLuint name);

template <Kind K>
class Owned {
public:
    Owned() : m_Name(Create(K)) {}
    Owned(Owned&& other) noexcept : m_Name(std::exchange(other.m_Name, 0)) {}
    ~Owned() { Delete(K, m_Name); }

    operator GLuint() const { return m_Name; }

private:
    GLuint m_Name;
};

using Buffer = Owned<Kind::Buffer>;
using VertexArray = Owned<Kind::VertexArray>;
using Texture = Owned<Kind::Texture>;
using Sampler = Owned<Kind::Sampler>;
using Framebuffer = Owned<Kind::Framebuffer>;
using Renderbuffer = Owned<Kind::Renderbuffer>;

/// Each texture unit keeps one way of sampling. In shaders they are called uFlat, uCover, uShadows, uScreen and
/// uUnfiltered.
enum class Unit { Flat, Cover, Shadows, Screen, Unfiltered, Count };

void Bind(Unit unit, GLuint texture);
void Switch(GLenum capability, bool on);
/// Until the scissor test is switched off, only this box is drawn in: left, bottom, right and top, in pixels.
void Scissor(glm::ivec4 box);
void Clear(Color color);
/// What follows hides what lies behind it.
void BeginOpaque();

template <class T>
void Fill(GLenum target, GLuint buffer, std::span<const T> content, GLenum usage) {
    glBindBuffer(target, buffer);
    glBufferData(target, static_cast<GLsizeiptr>(content.size_bytes()), content.data(), usage);
}

/// Feeds an input of the bound vertex array from the bound buffer. Bytes arrive as 0 to 1.
void Attribute(GLuint index, int parts, GLenum type, std::size_t stride, std::size_t offset, bool perInstance = false);

class Program {
public:
    /// `source` holds both stages, told apart by `#ifdef VERTEX`; `defines` go before it. Throws when it doesn't
    /// compile.
    explicit Program(const char* source, const std::string& defines = "");

    void Use() const { glUseProgram(m_Name); }
    // For the program in use; a name that it lacks is passed over.
    void Set(const char* name, float value) const { glUniform1f(Find(name), value); }
    void Set(const char* name, Vec2 value) const { glUniform2fv(Find(name), 1, &value.x); }
    void Set(const char* name, Vec4 value) const { glUniform4fv(Find(name), 1, &value.x); }
    void Set(const char* name, Color value) const { glUniform4f(Find(name), value.r, value.g, value.b, value.a); }
    void Set(const char* name, const Mat4& value) const { glUniformMatrix4fv(Find(name), 1, GL_FALSE, &value[0].x); }

private:
    GLint Find(const char* name) const { return glGetUniformLocation(m_Name, name); }

    Owned<Kind::Program> m_Name;
};

/// Somewhere to draw: colour and depth.
class Target {
public:
    /// Does nothing when it has that form already; else its content is lost.
    void Resize(glm::ivec2 size, int samples = 1);
    glm::ivec2 Size() const { return m_Size; }

    /// What follows is drawn here.
    void Use() const;
    /// Only of a target with one sample.
    GLuint ColorTexture() const { return m_Color; }
    /// Stretched to fit. A target with several samples goes only to one of its own size.
    void CopyTo(const Target& other) const {
        CopyTo(other.m_Framebuffer, {0, 0, float(other.m_Size.x), float(other.m_Size.y)});
    }
    /// A negative height turns it over.
    void CopyTo(GLuint framebuffer, Rect place) const;
    /// Fills `other`, colour and depth, with the part whose lower left corner that is.
    void CopyPartTo(const Target& other, glm::ivec2 corner) const;

private:
    Framebuffer m_Framebuffer;
    Texture m_Color;
    Renderbuffer m_SampledColor;
    Renderbuffer m_Depth;
    glm::ivec2 m_Size;
    int m_Samples = 0;
};

} // namespace Engine::Gl
