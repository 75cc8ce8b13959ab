/*
 * Wraps OpenGL's objects, state switches, shader programs and drawing targets for the painters.
 * The calls work on the context's shared state, so binding a texture, using a program or resizing
 * and copying a target changes what is bound for those that follow. A `Target` needs `Resize`
 * before its first use, and `Use` again after a resize or a copy before more is drawn to it. A
 * program ties its samplers to fixed units once, so painters just bind textures to the matching
 * `Unit`.
 */
#include "engine/render/gl/Gl.h"

#include <fmt/core.h>

#include <stdexcept>

namespace Engine::Gl {

bool IsSoftware() {
    const std::string_view name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    // Mesa's names for its renderers that run on the processor.
    return name.starts_with("llvmpipe") || name.starts_with("softpipe");
}

GLuint Create(Kind kind) {
    GLuint name = 0;
    switch (kind) {
    case Kind::Buffer: glGenBuffers(1, &name); break;
    case Kind::VertexArray: glGenVertexArrays(1, &name); break;
    case Kind::Texture: glGenTextures(1, &name); break;
    case Kind::Sampler: glGenSamplers(1, &name); break;
    case Kind::Framebuffer: glGenFramebuffers(1, &name); break;
    case Kind::Renderbuffer: glGenRenderbuffers(1, &name); break;
    case Kind::Program: name = glCreateProgram(); break;
    }
    return name;
}

// OpenGL ignores the name 0, which a moved-from `Owned` holds.
void Delete(Kind kind, GLuint name) {
    switch (kind) {
    case Kind::Buffer: return glDeleteBuffers(1, &name);
    case Kind::VertexArray: return glDeleteVertexArrays(1, &name);
    case Kind::Texture: return glDeleteTextures(1, &name);
    case Kind::Sampler: return glDeleteSamplers(1, &name);
    case Kind::Framebuffer: return glDeleteFramebuffers(1, &name);
    case Kind::Renderbuffer: return glDeleteRenderbuffers(1, &name);
    case Kind::Program: return glDeleteProgram(name);
    }
}

void Bind(Unit unit, GLuint texture) {
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, texture);
}

void Switch(GLenum capability, bool on) {
    on ? glEnable(capability) : glDisable(capability);
}

void Scissor(glm::ivec4 box) {
    glEnable(GL_SCISSOR_TEST);
    // The edges 10, 20, 110 and 70 become a corner at (10, 20) and a size of 100 × 50.
    glScissor(box.x, box.y, box.z - box.x, box.w - box.y);
}

void Clear(Color color) {
    glClearColor(color.r, color.g, color.b, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void BeginOpaque() {
    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
}

// Records the buffer bound at this moment, so bind it first. A divisor of 1 moves on once per
// instance, 0 once per vertex.
void Attribute(GLuint index, int parts, GLenum type, std::size_t stride, std::size_t offset, bool perInstance) {
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, parts, type, type == GL_UNSIGNED_BYTE, static_cast<GLsizei>(stride),
                          reinterpret_cast<const void*>(offset));
    glVertexAttribDivisor(index, perInstance);
}

// One source serves both stages, with `PASSED` as `out` in the first and `in` in the second.
// `#version` must stand first, so the defines follow it. A throw still frees the program, because
// `m_Name` is already constructed.
Program::Program(const char* source, const std::string& defines) {
    char log[1024] = "";
    for (const GLenum stage : {GL_VERTEX_SHADER, GL_FRAGMENT_SHADER}) {
        const char* lead = stage == GL_VERTEX_SHADER ? "#define VERTEX\n#define PASSED out\n" : "#define PASSED in\n";
        const char* const parts[] = {"#version 330 core\n", lead, defines.c_str(), source};
        const GLuint shader = glCreateShader(stage);
        glShaderSource(shader, std::size(parts), parts, nullptr);
        glCompileShader(shader);
        // A stage that fails makes the link fail, where the error is raised; the first message
        // found is kept for it.
        if (!*log)
            glGetShaderInfoLog(shader, sizeof log, nullptr, log);
        glAttachShader(m_Name, shader);
        // Only marks the shader: it lives on while it is attached to the program.
        glDeleteShader(shader);
    }
    glLinkProgram(m_Name);
    GLint linked = GL_FALSE;
    if (glGetProgramiv(m_Name, GL_LINK_STATUS, &linked); !linked) {
        if (!*log)
            glGetProgramInfoLog(m_Name, sizeof log, nullptr, log);
        throw std::runtime_error(fmt::format("A shader doesn't compile: {0}", log));
    }

    // `glUniform1i` writes to the program in use. The names must keep the order of `Unit`, from 0
    // for `uFlat` to 4 for `uUnfiltered`; one that the shader lacks is ignored.
    Use();
    int unit = 0;
    for (const char* name : {"uFlat", "uCover", "uShadows", "uScreen", "uUnfiltered"})
        glUniform1i(Find(name), unit++);
}

void Target::Resize(glm::ivec2 size, int samples) {
    // A quarter of 3 pixels is 0, which would leave nothing to draw on.
    size = glm::max(size, 1);
    // `m_Samples` starts at 0, so a first call with one sample or more gets past this check.
    if (size == m_Size && samples == m_Samples)
        return;
    m_Size = size;
    m_Samples = samples;

    const auto attach = [&](GLuint buffer, GLenum format, GLenum attachment) {
        glBindRenderbuffer(GL_RENDERBUFFER, buffer);
        // Colour and depth must agree in their samples for a complete framebuffer; 0 gives plain
        // storage, which matches the texture.
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, format, size.x, size.y);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
    };
    glBindFramebuffer(GL_FRAMEBUFFER, m_Framebuffer);
    attach(m_Depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    if (samples > 1) {
        attach(m_SampledColor, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    } else {
        // Displaces the texture on the screen unit, so bind the one to read from after resizing.
        Bind(Unit::Screen, m_Color);
        // Left to choose, a software renderer takes this order of the parts, which is its windows' own.
        glTexImage2D(GL_TEXTURE_2D, 0, IsSoftware() ? GL_RGBA : GL_RGBA8, size.x, size.y, 0, GL_BGRA, GL_UNSIGNED_BYTE,
                     nullptr);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_Color, 0);
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error(fmt::format("Can't draw a picture of {0} × {1} pixels", size.x, size.y));
}

void Target::Use() const {
    glBindFramebuffer(GL_FRAMEBUFFER, m_Framebuffer);
    // The viewport isn't part of a framebuffer and would keep the former target's size.
    glViewport(0, 0, m_Size.x, m_Size.y);
}

void Target::CopyTo(GLuint framebuffer, Rect place) const {
    const glm::ivec2 low = place.Min(), high = place.Max();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_Framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
    // With `abs`, a copy that is turned over still counts as the same size, so its pixels aren't
    // mixed.
    glBlitFramebuffer(0, 0, m_Size.x, m_Size.y, low.x, low.y, high.x, high.y, GL_COLOR_BUFFER_BIT,
                      glm::abs(high - low) == m_Size ? GL_NEAREST : GL_LINEAR);
}

void Target::CopyPartTo(const Target& other, glm::ivec2 corner) const {
    const glm::ivec2 size = other.m_Size, end = corner + size;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_Framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other.m_Framebuffer);
    // Depth can be copied with `GL_NEAREST` only; both boxes have the size of `other`, so nothing
    // is scaled.
    glBlitFramebuffer(corner.x, corner.y, end.x, end.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT,
                      GL_NEAREST);
}

} // namespace Engine::Gl
